namespace Meridel;

public static class CreateCardData
{
    /// <summary>Every card there is, in the table's order.</summary>
    public static List<SBaseCardData> GetBaseCardData() => TableTool.Select<SBaseCardData>(ENUM_TABLE_TYPE.ENUM_TABLE_BASE_CARD);
}
