namespace Meridel.Content;

/// <summary>The tables among the sources, by the names of their files. Those with faults are left out.</summary>
internal sealed class Tables
{
    private readonly DataTableManager _tables = new();
    private readonly HashSet<string> _faulty = [];

    public void Add(SourceFile file) => _tables.LoadTable(file.Stem, file.Bytes);

    public void LeaveOut(SourceFile file) => _faulty.Add(file.Stem);

    public bool IsFaulty(string table) => _faulty.Contains(table);

    public DataTable? Find(string table) => _tables.GetTable(table);

    public IEnumerable<T> Rows<T>(string table) where T : class =>
        Find(table) is { } found ? found.GetData().Values.Select(row => (T)row.GetStructData()!) : [];

    public T? Row<T>(string table, int id) where T : class => Find(table)?.GetRowData(id) as T;

    /// <summary>Also true for a table with faults: that each of its rows is missing would only hide them.</summary>
    public bool Has(string table, int id) => IsFaulty(table) || Find(table)?.GetRow(id) is not null;

    /// <summary>The skill in a unit's slot, at the level that the unit has it.</summary>
    public SSkillDataSub? SkillOf(SNPCData unit, int slot)
    {
        var (skill, level) = unit.Skill(slot);
        return Row<SSkillData>("skill", skill) is { } levels ? Row<SSkillDataSub>("subskill", levels.SubSkill(level)) : null;
    }
}
