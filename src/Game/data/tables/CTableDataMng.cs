using static Meridel.ENUM_TABLE_TYPE;

namespace Meridel;

/// <summary>Which name and which class of records belong to each table.</summary>
public static class CTableDataMng
{
    // In the order of the enumeration.
    private static readonly (ENUM_TABLE_TYPE Type, string Name, Type Record)[] Tables =
    [
        (ENUM_TABLE_SKILL, "skill", typeof(SSkillData)),
        (ENUM_TABLE_SKILL_SUB, "subskill", typeof(SSkillDataSub)),
        (ENUM_TABLE_SKILL_DAMAGE, "stateeffect", typeof(SSkillDataDamage)),
        (ENUM_TABLE_SKILL_EFFECT, "effectdata", typeof(SEffectData)),
        (ENUM_TABLE_SKILL_EFFECT_TOOLTIPS, "effecttooltips", typeof(SEffectTooltips)),
        (ENUM_TABLE_NPC, "npcdata", typeof(SNPCData)),
        (ENUM_TABLE_WEAPON, "weapondata", typeof(SWeaponData)),
        (ENUM_TABLE_STAGE, "stagedata", typeof(SStageData)),
        (ENUM_TABLE_SPDITEM, "itemdata", typeof(SPDItemData)),
        (ENUM_TABLE_DROPPACK, "droppackdata", typeof(SDropPackData)),
        (ENUM_TABLE_LANGUAGE, "text", typeof(SLanguageData)),
        (ENUM_TABLE_EXP, "experience", typeof(SExpData)),
        (ENUM_TABLE_MISSION, "missiondata", typeof(SMissionData)),
        (ENUM_TABLE_LEVEL_AWARD, "levelawarddata", typeof(CLevelAward)),
        (ENUM_TABLE_MISSION_LEVEL, "levelmissiondata", typeof(CMissionLevel)),
        (ENUM_TABLE_GUIDE, "guiddata", typeof(SGuideData)),
        (ENUM_TABLE_ARMORY, "armorydata", typeof(SArmoryData)),
        (ENUM_TABLE_BASE_CARD, "basecard", typeof(SBaseCardData)),
        (ENUM_TABLE_TECHNO_CARD, "technocard", typeof(STechnoCardData)),
        (ENUM_TABLE_CARD_CALL_GROUP, "callgroup", typeof(SCardCallGroupData)),
        (ENUM_TABLE_USE_CARD, "usecard", typeof(SUseCardData)),
        (ENUM_TABLE_SPORTS_AWARD, "sportsaward", typeof(CSportsAward)),
        (ENUM_TABLE_COMMANDER, "commander", typeof(CCommanderInfo)),
        (ENUM_TABLE_COMMANDER_GROUP, "commandergroup", typeof(SCommanderGroup)),
        (ENUM_TABLE_SKIN, "skin", typeof(SSkinData)),
        (ENUM_TABLE_BUFF_MUTEX, "buffmutex", typeof(SBuffMutexData)),
        (ENUM_TABLE_RESERACH_AWARD, "researchaward", typeof(SResearchAwardData)),
        (ENUM_TABLE_RANK_DATA, "rankdata", typeof(CRankData)),
        (ENUM_TABLE_TREASURE_CHEST, "basebox", typeof(CTreasureChest)),
        (ENUM_TABLE_SIGNIN_AWARD, "signinprize", typeof(CSignInAward)),
        (ENUM_TABLE_DUEL_AWARD, "duelaward", typeof(CDuelChest)),
        (ENUM_TABLE_CAPTER_AWARD, "chapter", typeof(CCapterAwardInfo)),
    ];

    private static readonly Dictionary<string, RecordShape> Shapes = MapShapes();

    /// <summary>Null for a table that compiled code does not know.</summary>
    public static string? TableName(ENUM_TABLE_TYPE type) => (uint)type < (uint)Tables.Length ? Tables[(int)type].Name : null;

    /// <summary>The record of a row; null when the table is not loaded or has no such row.</summary>
    public static object? GetDataByRow(ENUM_TABLE_TYPE type, int nIndex) =>
        DataTableManager.Instance.GetRowData(TableName(type), nIndex);

    /// <summary>All rows by key; null when the table is not loaded.</summary>
    public static Dictionary<int, Row>? GetData(ENUM_TABLE_TYPE type) => DataTableManager.Instance.GetData(TableName(type));

    /// <summary>An empty row for the table of this name, with a record when it has a class of them.</summary>
    public static Row BuildRow(string? szTableName) => new(ShapeOf(szTableName));

    /// <summary>Null for a table without a class of records.</summary>
    internal static RecordShape? ShapeOf(string? table) => table is null ? null : Shapes.GetValueOrDefault(table);

    private static Dictionary<string, RecordShape> MapShapes()
    {
        var shapes = new Dictionary<string, RecordShape>();
        foreach (var (_, name, record) in Tables)
            shapes.Add(name, new(record));
        return shapes;
    }
}
