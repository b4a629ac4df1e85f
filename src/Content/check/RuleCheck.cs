/*
 * Holds rows against conditions that span several columns or tables, and reports those that break
 * one. The predicates say true for a broken row; Refuse runs one over a table, and RefuseAny
 * repeats it for numbered columns. A table that was left out for its faults has no rows to test.
 * Where such a table is only looked into, the predicates let the row pass, so that one bad table
 * does not raise faults in others.
 */
namespace Meridel.Content;

/// <summary>What the game takes for granted about the rows of its tables.</summary>
internal sealed class RuleCheck(Sources sources, Tables tables, Faults faults)
{
    private const int Disguised = 4020, CardsEnd = 10_000, FlagSkin = 1;
    private const int Places = 8, Shots = 8; // of a call group, of a skill

    // Slots for the skills of a unit.
    private const int NormalSkills = 3, OtherSkills = 5, BornSkill = 9, DeathSkill = 10;

    public void Run()
    {
        CheckCards();
        CheckUnits();
        CheckSkills();
        Refuse<SSkinData>(
            "skin", "SkinType", IsFlagWithoutRow, $"a flag needs a row of npcdata with its id and the BigType {(int)TsObjType.CtItem}");
    }

    private void CheckCards()
    {
        RefuseCard("IDCard", card => card.IDCard >= CardsEnd, $"cards have ids below {CardsEnd}");
        RefuseCard("IDCard", card => !tables.Has("usecard", card.IDCard), "has no row in usecard, which tells the computer how to play it");
        RefuseCard("BornRange", card => !IsSkill(card) && card.BornRange <= 0, "a card with units needs one above 0");
        // Two truths are compared: the rule is broken if a skill card has a unit (true == true) or
        // another card has none (false == false). For SkillId below the sense is turned round,
        // because there the skill card is the one that needs an id.
        RefuseCard("NpcId", card => IsSkill(card) == card.NpcId > 0, "a skill card has -1, any other its unit");
        RefuseCard("GroupId", card => IsSkill(card) == card.GroupId > 0, "a skill card has -1, any other its call group");
        RefuseCard("SkillId", card => IsSkill(card) != card.SkillId > 0, "a skill card has its skill, any other -1");

        RefuseAny<SCardCallGroupData>(
            "callgroup", "NPCID", Places, (group, place) => group.Place(place).Unit is 0 or < -1, "an empty place has the unit -1");
        RefuseAny<SCardCallGroupData>("callgroup", "NPCID", Places, IsStranger, "is not the unit of the card that calls this group");

        void RefuseCard(string column, Predicate<SBaseCardData> isBroken, string fault) => Refuse("basecard", column, isBroken, fault);
    }

    private void CheckUnits()
    {
        RefuseUnit("IDNPC", unit => unit.IDNPC == Disguised, "is the unit in disguise, which nobody finds");
        RefuseUnit("BigType", IsFalseBase, "800 to 999 are the players' bases, which are buildings, and their flags");
        RefuseUnit("HPmax", unit => unit.HPmax > short.MaxValue, $"is more than {short.MaxValue}");
        RefuseUnit("UnitNumber", IsMiscounted, "is not the number of units in the card's call group");
        RefuseUnit(
            "AtkDistance",
            unit => tables.SkillOf(unit, 0) is { } attack && attack.AttackDistance != unit.AtkDistance,
            "is not the AttackDistance of the first normal skill");
        // Columns count from 1 and slots from 0, so IDNormalSkill1 is slot 0. A skill that cannot
        // be found gives null, which does not match the pattern and passes.
        RefuseAny<SNPCData>(
            "npcdata",
            "IDNormalSkill",
            NormalSkills,
            (unit, number) => tables.SkillOf(unit, number - 1) is { CoolDownTime: not 0 },
            "cools down: the unit would walk on between two blows");

        const string NoLevel = "the skill has no such level";
        RefuseAny<SNPCData>("npcdata", "NormalSkillLv", NormalSkills, (unit, number) => LacksLevel(unit, number - 1), NoLevel);
        // These slots follow the normal ones: SkillLv1 is slot 3 + 1 - 1 = 3, and SkillLv5 is slot
        // 7.
        RefuseAny<SNPCData>("npcdata", "SkillLv", OtherSkills, (unit, number) => LacksLevel(unit, NormalSkills + number - 1), NoLevel);
        RefuseUnit("BornSkillLevel", unit => LacksLevel(unit, BornSkill), NoLevel);
        RefuseUnit("DeathSkillLevel", unit => LacksLevel(unit, DeathSkill), NoLevel);

        void RefuseUnit(string column, Predicate<SNPCData> isBroken, string fault) => Refuse("npcdata", column, isBroken, fault);
    }

    private void CheckSkills()
    {
        Refuse<SSkillDataSub>("subskill", "IDDamage1", skill => skill.IDDamage1 <= 0, "a skill needs a first state effect");
        // Only the first state effect is required. The other shots may be empty, but not half
        // filled.
        RefuseAny<SSkillDataSub>("subskill", "BulletName", Shots, IsHalfShot, "a bullet needs a state effect, and that a bullet");
    }

    private static bool IsSkill(SBaseCardData card) => card.CardType == CardType.Skill;

    /// <summary>
    /// The brackets are needed: "not A or B" would mean "(not A) or B" and refuse the flags.
    /// </summary>
    private static bool IsFalseBase(SNPCData unit) =>
        GlobalFun.IsStockadeJidi(unit.IDNPC) && (TsObjType)unit.BigType is not (TsObjType.CtBuilding or TsObjType.CtItem);

    // The game would take it for a base.
    private bool IsFlagWithoutRow(SSkinData skin) =>
        skin is { SkinType: FlagSkin, PrefabName: not ("" or "-1") }
        && !tables.IsFaulty("npcdata")
        && tables.Row<SNPCData>("npcdata", skin.SkinId)?.BigType != (int)TsObjType.CtItem;

    /// <summary>
    /// One card that calls the group with another unit is enough to break the rule. A group that no
    /// card calls passes.
    /// </summary>
    private bool IsStranger(SCardCallGroupData group, int place) =>
        group.Place(place).Unit is > 0 and var unit
        && tables.Rows<SBaseCardData>("basecard").Any(card => card.GroupId == group.IDGroup && card.NpcId != unit);

    /// <summary>
    /// With units in five places and -1 in the other three, UnitNumber must be 5. Only the first
    /// card with this unit is looked at, and a unit without a card is not counted.
    /// </summary>
    private bool IsMiscounted(SNPCData unit) =>
        tables.Rows<SBaseCardData>("basecard").FirstOrDefault(card => card.NpcId == unit.IDNPC) is { } card
        && tables.Row<SCardCallGroupData>("callgroup", card.GroupId) is { } group
        && unit.UnitNumber != Enumerable.Range(1, Places).Count(place => group.Place(place).Unit > 0);

    private bool LacksLevel(SNPCData unit, int slot)
    {
        var (skill, level) = unit.Skill(slot);
        // For a skill without a row this compares null with 0, which is false. NameCheck reports
        // the missing skill, so it is not told twice.
        return tables.Row<SSkillData>("skill", skill)?.SubSkill(level) <= 0;
    }

    // What a unit does to itself at its birth has no bullet.
    private static bool IsHalfShot(SSkillDataSub skill, int number)
    {
        var (state, bullet, _) = skill.Shot(number);
        var isForItself = number == 1 && skill.ActionName == "Birth";
        // With a state the bullet must not be empty, save for the first shot of "Birth"; without a
        // state it must be. Only "" counts as empty here, so "-1" would count as a bullet.
        return state > 0 ? bullet == "" && !isForItself : bullet != "";
    }

    /// <summary>
    /// The column only labels the message; what is tested lies in the predicate alone. T must be
    /// the record type of the table, or the cast throws at the first row.
    /// </summary>
    private void Refuse<T>(string table, string column, Predicate<T> isBroken, string fault) where T : class
    {
        foreach (var (id, row) in tables.Find(table)?.GetData() ?? [])
        {
            if (isBroken((T)row.GetStructData()!))
                faults.Add(sources.Find($"exceldata/{table}")!, $"row {id}: {column}: {fault}");
        }
    }

    /// <summary>Of columns that are numbered from 1.</summary>
    private void RefuseAny<T>(string table, string column, int count, Func<T, int, bool> isBroken, string fault) where T : class
    {
        for (var i = 1; i <= count; i++)
        {
            // A for loop has a single variable that its lambdas would share; the copy gives each
            // round its own number.
            var number = i;
            Refuse<T>(table, $"{column}{number}", row => isBroken(row, number), fault);
        }
    }
}
