namespace Meridel.Content;

/// <summary>What the game takes for granted about the rows of its tables.</summary>
internal sealed class RuleCheck(Sources sources, Tables tables, Faults faults)
{
    private const int Disguised = 4020, CardsEnd = 10_000, NormalSkills = 3, FlagSkin = 1;

    public void Run()
    {
        Refuse<SNPCData>("npcdata", unit => unit.IDNPC == Disguised, $"{Disguised} is the unit in disguise, which nobody finds");
        Refuse<SNPCData>("npcdata", IsFalseBase, "800 to 999 are the players' bases, which are buildings, and their flags");
        Refuse<SSkinData>("skin", IsFlagWithoutRow, $"a flag needs a row of npcdata with its id and the BigType {(int)TsObjType.CtItem}");
        Refuse<SNPCData>("npcdata", unit => unit.HPmax > short.MaxValue, $"has more than {short.MaxValue} hit points");
        Refuse<SNPCData>(
            "npcdata",
            unit => tables.SkillsOf(unit, NormalSkills).Any(skill => skill.CoolDownTime != 0),
            "a normal skill cools down: the unit would walk on between two blows");
        Refuse<SBaseCardData>("basecard", card => card.IDCard >= CardsEnd, $"cards have ids below {CardsEnd}");
        Refuse<SBaseCardData>(
            "basecard",
            card => card.CardType != CardType.Skill && card.BornRange <= 0,
            "a card with units needs a BornRange above 0");
        Refuse<SCardCallGroupData>(
            "callgroup",
            group => Enumerable.Range(1, 8).Any(place => group.Place(place).Unit is 0 or < -1),
            "an empty place has the unit -1");
    }

    private static bool IsFalseBase(SNPCData unit) =>
        GlobalFun.IsStockadeJidi(unit.IDNPC) && (TsObjType)unit.BigType is not (TsObjType.CtBuilding or TsObjType.CtItem);

    // The game would take it for a base.
    private bool IsFlagWithoutRow(SSkinData skin) =>
        skin is { SkinType: FlagSkin, PrefabName: not ("" or "-1") }
        && !tables.IsFaulty("npcdata")
        && tables.Row<SNPCData>("npcdata", skin.SkinId)?.BigType != (int)TsObjType.CtItem;

    private void Refuse<T>(string table, Predicate<T> isBroken, string fault) where T : class
    {
        foreach (var (id, row) in tables.Find(table)?.GetData() ?? [])
        {
            if (isBroken((T)row.GetStructData()!))
                faults.Add(sources.Find($"exceldata/{table}")!, $"row {id}: {fault}");
        }
    }
}
