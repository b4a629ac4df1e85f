/*
 * Fetches table records in two ways. Lookups by key hand a table's enum value and the row key to
 * GetDataByRow and cast the result. Lookups by content go through Select, which walks the rows of
 * one table, keeps the records that pass a test and sorts them if asked; some callers then reduce
 * the list to ids or to its first match. A table that is not loaded thus gives null by key but an
 * empty list from Select. The one piece of state, a rank number, is read by no lookup.
 */
using static Meridel.CTableDataMng;
using static Meridel.ENUM_TABLE_TYPE;

namespace Meridel;

/// <summary>The game's tables as records. A row that is not there is null, and so is every row of a table that is not loaded.</summary>
public static class TableTool
{
    /// <summary>
    /// Shared by the whole process, and 0 until SetRank is first called.
    /// </summary>
    private static int m_Rank;

    /// <summary>
    /// The enum value and the record type must be changed together, here and in the getters below:
    /// the cast lets null through, but a record of another type throws InvalidCastException.
    /// </summary>
    public static SSkillData? GetSkillData(int skillId) => (SSkillData?)GetDataByRow(ENUM_TABLE_SKILL, skillId);
    public static SSkillDataSub? GetSkillDataSub(int subSkillId) => (SSkillDataSub?)GetDataByRow(ENUM_TABLE_SKILL_SUB, subSkillId);
    public static SSkillDataDamage? GetSkillDataDamage(int damageId) =>
        (SSkillDataDamage?)GetDataByRow(ENUM_TABLE_SKILL_DAMAGE, damageId);
    public static SNPCData? GetNpcData(int npcId) => (SNPCData?)GetDataByRow(ENUM_TABLE_NPC, npcId);
    public static SStageData? GetStageData(int stageId) => (SStageData?)GetDataByRow(ENUM_TABLE_STAGE, stageId);
    public static SExpData? GetExpData(int level) => (SExpData?)GetDataByRow(ENUM_TABLE_EXP, level);
    public static SMissionData? GetMissionData(int missionId) => (SMissionData?)GetDataByRow(ENUM_TABLE_MISSION, missionId);
    public static CLevelAward? GetLevelAward(int level) => (CLevelAward?)GetDataByRow(ENUM_TABLE_LEVEL_AWARD, level);
    public static CMissionLevel? GetMissionLevel(int missionID) => (CMissionLevel?)GetDataByRow(ENUM_TABLE_MISSION_LEVEL, missionID);
    public static SArmoryData? GetArmoryData(int armoryId) => (SArmoryData?)GetDataByRow(ENUM_TABLE_ARMORY, armoryId);
    public static SBaseCardData? GetBaseCardData(int baseCardId) => (SBaseCardData?)GetDataByRow(ENUM_TABLE_BASE_CARD, baseCardId);
    public static STechnoCardData? GetTechnoCardData(int technoCardId) =>
        (STechnoCardData?)GetDataByRow(ENUM_TABLE_TECHNO_CARD, technoCardId);
    public static SCardCallGroupData? GetCardCallGroupData(int groupId) =>
        (SCardCallGroupData?)GetDataByRow(ENUM_TABLE_CARD_CALL_GROUP, groupId);
    public static SUseCardData? GetUseCardData(int cardId) => (SUseCardData?)GetDataByRow(ENUM_TABLE_USE_CARD, cardId);
    public static CSportsAward? GetSportsAwardData(int rank) => (CSportsAward?)GetDataByRow(ENUM_TABLE_SPORTS_AWARD, rank);
    public static CCommanderInfo? GetCommanderData(int commanderID) => (CCommanderInfo?)GetDataByRow(ENUM_TABLE_COMMANDER, commanderID);
    public static SCommanderGroup? GetCommanderGroupData(int groupId) =>
        (SCommanderGroup?)GetDataByRow(ENUM_TABLE_COMMANDER_GROUP, groupId);
    public static SSkinData? GetSkinData(int skinId) => (SSkinData?)GetDataByRow(ENUM_TABLE_SKIN, skinId);
    public static SBuffMutexData? GetMutexData(int buffId) => (SBuffMutexData?)GetDataByRow(ENUM_TABLE_BUFF_MUTEX, buffId);
    public static SResearchAwardData? GetResearchAwardData(int planId) =>
        (SResearchAwardData?)GetDataByRow(ENUM_TABLE_RESERACH_AWARD, planId);
    public static CRankData? GetRankData(int level) => (CRankData?)GetDataByRow(ENUM_TABLE_RANK_DATA, level);
    public static CTreasureChest? GetTreasureChestDataById(int treasureChestId) =>
        (CTreasureChest?)GetDataByRow(ENUM_TABLE_TREASURE_CHEST, treasureChestId);
    public static CSignInAward? GetCSignInAwardById(int signId) => (CSignInAward?)GetDataByRow(ENUM_TABLE_SIGNIN_AWARD, signId);

    /// <summary>A skill at a level from 1 to 10; null when it has no such level.</summary>
    public static SSkillDataSub? GetSkillDataSub(int skillId, int skillLv) =>
        GetSkillData(skillId)?.SubSkill(skillLv) is { } subSkill and not -1 ? GetSkillDataSub(subSkill) : null;

    public static List<int> GetStageIdType(int stageType) =>
        Select<SStageData>(ENUM_TABLE_STAGE, stage => stage.StageType == stageType).ConvertAll(stage => stage.StageId);

    /// <summary>
    /// Cards whose IsOpen is not 1 are left out here, while GetAllBaseCardData keeps them.
    /// </summary>
    public static List<SBaseCardData> GetOrderByBaseCardData(byte cardType) =>
        Select<SBaseCardData>(ENUM_TABLE_BASE_CARD, card => card.CardType == cardType && card.IsOpen == 1, ByCost);

    public static List<SBaseCardData> GetAllBaseCardData() => Select<SBaseCardData>(ENUM_TABLE_BASE_CARD, null, ByCost);

    public static List<int> GetAllCommanderData() =>
        Select<CCommanderInfo>(ENUM_TABLE_COMMANDER, null, (a, b) => a.IDCommander.CompareTo(b.IDCommander))
            .ConvertAll(commander => commander.IDCommander);

    /// <summary>
    /// Sorted by Level, although GetMissionLevel finds a single row by mission id.
    /// </summary>
    public static List<CMissionLevel> GetAllMissionLevel() =>
        Select<CMissionLevel>(ENUM_TABLE_MISSION_LEVEL, null, (a, b) => a.Level.CompareTo(b.Level));
    public static List<CRankData> GetAllRankData() => Select<CRankData>(ENUM_TABLE_RANK_DATA, null, (a, b) => a.Rank.CompareTo(b.Rank));
    public static List<CLevelAward> GetAllLevelArard() =>
        Select<CLevelAward>(ENUM_TABLE_LEVEL_AWARD, null, (a, b) => a.Level.CompareTo(b.Level));

    /// <summary>
    /// Unlike the getters that return lists, this gives null when the table is not loaded, so
    /// callers have to check before they walk it.
    /// </summary>
    public static Dictionary<int, Row>? GetAllTreasureChestData() => GetData(ENUM_TABLE_TREASURE_CHEST);

    public static List<CTreasureChest> GetTreasureChestDataByRank(int rank) =>
        Select<CTreasureChest>(ENUM_TABLE_TREASURE_CHEST, chest => chest.Rank == rank, (a, b) => a.Id.CompareTo(b.Id));

    /// <summary>
    /// Searches by content, whereas GetCSignInAwardById goes by row key. Of several matches the
    /// first in table order wins; no match gives null.
    /// </summary>
    public static CSignInAward? GetCSignInAwardByRandAndData(int rank, int data) =>
        Select<CSignInAward>(ENUM_TABLE_SIGNIN_AWARD).Find(award => award.Rank == rank && award.Data == data);

    /// <summary>
    /// The win count must match exactly: with rows for 2 and 5 wins, asking for 3 gives null, not
    /// the row for 2.
    /// </summary>
    public static CDuelChest? GetCDuleData(int WinCount, int type) =>
        Select<CDuelChest>(ENUM_TABLE_DUEL_AWARD).Find(chest => chest.DuelType == type && chest.WinCount == WinCount);

    public static List<CCapterAwardInfo> GetCCapterAwardInf() => Select<CCapterAwardInfo>(ENUM_TABLE_CAPTER_AWARD);
    public static List<CCapterAwardInfo> GetCCapterAwardInfodById(int capterId) =>
        Select<CCapterAwardInfo>(ENUM_TABLE_CAPTER_AWARD, award => award.Chapter == capterId);

    /// <summary>Called once all tables are in. Empty here: scripts may put their own in its place.</summary>
    public static void OnAfterLoadTableData() { }

    public static int SetRank(int Rank) => m_Rank = Rank;
    /// <summary>
    /// Returns the number last given to SetRank, despite the name.
    /// </summary>
    public static int GetBaseID() => m_Rank;

    /// <summary>
    /// Order only settles ties in Cost: cost 2 with order 9 comes before cost 3 with order 1, but
    /// after cost 2 with order 4.
    /// </summary>
    private static int ByCost(SBaseCardData a, SBaseCardData b) =>
        a.Cost != b.Cost ? a.Cost.CompareTo(b.Cost) : a.Order.CompareTo(b.Order);

    /// <summary>The records that pass the test, in the table's order or the one given.</summary>
    internal static List<T> Select<T>(ENUM_TABLE_TYPE table, Predicate<T>? test = null, Comparison<T>? order = null) where T : class
    {
        // A new list on each call, so callers may sort it or remove from it without touching the
        // table's rows.
        var records = new List<T>();
        if (GetData(table) is not { } rows)
            return records;

        foreach (var row in rows.Values)
        {
            // A row without a record, or with one of another type, is skipped in silence, where
            // the getters by key would throw on a wrong type. The type check comes first, so a
            // test never sees null.
            if (row.GetStructData() is T record && (test is null || test(record)))
                records.Add(record);
        }

        // List.Sort is not stable, so records that compare as equal may leave the table's order.
        if (order is not null)
            records.Sort(order);
        return records;
    }
}
