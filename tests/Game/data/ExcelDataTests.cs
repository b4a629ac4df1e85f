using System.Runtime.CompilerServices;
using static Meridel.ENUM_TABLE_TYPE;

namespace Game.Tests;

/// <summary>The tables that the game ships.</summary>
public sealed class ExcelDataTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly List<string> _broken = [];

    public ExcelDataTests()
    {
        foreach (var file in Files())
            DataTableManager.Instance.LoadTable(Path.GetFileNameWithoutExtension(file), File.ReadAllBytes(file));
    }

    // An error line while a table loads fails the test here.
    public void Dispose() => _world.Dispose();

    [Fact]
    public void Every_table_is_there_and_sound()
    {
        var names = Enum.GetValues<ENUM_TABLE_TYPE>().Select(table => CTableDataMng.TableName(table)!).Except(["text"]).Order();

        Assert.Equal(names, Files().Select(Path.GetFileNameWithoutExtension).Order());
        Assert.Empty(Files().SelectMany(file => TableCheck.FaultsOf(Path.GetFileNameWithoutExtension(file), File.ReadAllBytes(file))));
    }

    [Fact]
    public void Scripts_get_each_card_once()
    {
        var ids = CreateCardData.GetBaseCardData().ConvertAll(card => card.IDCard);

        Assert.Contains(101, ids);
        Assert.Equal(TableTool.GetAllBaseCardData().Select(card => card.IDCard).Order(), ids.Order());
    }

    [Fact]
    public void Every_card_brings_units_or_a_skill_and_the_computer_can_play_it()
    {
        foreach (var card in TableTool.GetAllBaseCardData())
        {
            var isSkill = card.CardType == CardType.Skill;
            var group = TableTool.GetCardCallGroupData(card.GroupId);
            var unit = TableTool.GetNpcData(card.NpcId);
            Need(isSkill == (group is null) && isSkill == (unit is null), $"card {card.IDCard}: group and unit");
            Need(isSkill == TableTool.GetSkillDataSub(card.SkillId) is not null, $"card {card.IDCard}: skill");
            Need(TableTool.GetUseCardData(card.IDCard) is not null, $"card {card.IDCard}: usecard");

            var units = Enumerable.Range(1, 8).Select(number => group?.Place(number).Unit ?? -1).Where(unit => unit != -1).ToList();
            Need(units.All(unit => unit == card.NpcId), $"card {card.IDCard}: other units in its group");
            Need(isSkill || TableTool.GetNpcData(card.NpcId)!.UnitNumber == units.Count, $"card {card.IDCard}: UnitNumber");
        }

        Assert.Empty(_broken);
        Assert.Equal(24, TableTool.GetAllBaseCardData().Count);
    }

    [Fact]
    public void Units_skills_and_states_refer_to_what_exists()
    {
        foreach (var unit in All<SNPCData>(ENUM_TABLE_NPC))
        {
            for (var slot = 0; slot <= 10; slot++)
            {
                var (skill, level) = unit.Skill(slot);
                Need(skill == -1 || TableTool.GetSkillDataSub(skill, level) is not null, $"unit {unit.IDNPC}: skill {skill}");
            }

            NeedEffect(unit.InitEffect1, $"unit {unit.IDNPC}");
            if (unit.IDNormalSkill1 != -1)
            {
                var attack = TableTool.GetSkillDataSub(unit.IDNormalSkill1, 1)!;
                Need(attack.AttackDistance == unit.AtkDistance, $"unit {unit.IDNPC}: AtkDistance");
            }
        }

        foreach (var skill in All<SSkillDataSub>(ENUM_TABLE_SKILL_SUB))
        {
            Need(skill.Shot(1).Damage > 0, $"subskill {skill.IDSkillSub}: no shot");
            for (var number = 1; number <= 8; number++)
            {
                var (damage, bullet, _) = skill.Shot(number);
                var isOwnState = number == 1 && skill.ActionName == "Birth"; // a unit puts it on itself, without a bullet
                var hasState = TableTool.GetSkillDataDamage(damage) is not null;
                var isValid = damage == -1 ? bullet == "" : hasState && (bullet != "" || isOwnState);
                Need(isValid, $"subskill {skill.IDSkillSub}: shot {number}");
            }
        }

        foreach (var state in All<SSkillDataDamage>(ENUM_TABLE_SKILL_DAMAGE))
        {
            for (var number = 1; number <= 8; number++)
                NeedEffect(state.Effect(number).Id, $"state {state.IDDamage}");
        }

        Assert.Empty(_broken);
    }

    [Fact]
    public void A_battle_against_the_computer_has_its_stage_bases_and_skill_caster()
    {
        var stage = TableTool.GetStageData(Assert.Single(TableTool.GetStageIdType(StageType.PastimePVE)))!;

        Assert.Equal(("Meadow", "Meadow_Duel"), (stage.SceneFile, stage.DataFile));
        Assert.Equal(4000, TableTool.GetNpcData(801)!.HPmax);
        Assert.Equal("SkillCaster", TableTool.GetNpcData(1)!.PrefabName);
        Assert.NotNull(TableTool.GetExpData(20));
    }

    private void NeedEffect(int id, string user) =>
        Need(id == -1 || CTableDataMng.GetDataByRow(ENUM_TABLE_SKILL_EFFECT, id) is not null, $"{user}: effect {id}");

    private void Need(bool holds, string complaint)
    {
        if (!holds)
            _broken.Add(complaint);
    }

    private static IEnumerable<T> All<T>(ENUM_TABLE_TYPE table) =>
        CTableDataMng.GetData(table)!.Values.Select(row => (T)row.GetStructData()!);

    private static string[] Files([CallerFilePath] string here = "") =>
        Directory.GetFiles(Path.Combine(Path.GetDirectoryName(here)!, "../../../content/exceldata"));
}
