namespace Meridel.Content;

/// <summary>The tables among the sources, by the names of their files. Those with faults are left out.</summary>
internal sealed class Tables
{
    private readonly DataTableManager _tables = new();
    private readonly HashSet<string> _faulty = [];

    public void Add(SourceFile file) => _tables.LoadTable(file.Stem, file.Bytes);

    public void LeaveOut(SourceFile file) => _faulty.Add(file.Stem);

    /// <summary>Its own faults are told: that each of its rows is missing, too, would only hide them.</summary>
    public bool IsFaulty(string table) => _faulty.Contains(table);

    public DataTable? Find(string table) => _tables.GetTable(table);

    public IEnumerable<T> Rows<T>(string table) where T : class =>
        Find(table) is { } found ? found.GetData().Values.Select(row => (T)row.GetStructData()!) : [];

    public T? Row<T>(string table, int id) where T : class => Find(table)?.GetRowData(id) as T;

    /// <summary>The skills in a unit's first slots, at the levels that it has them.</summary>
    public IEnumerable<SSkillDataSub> SkillsOf(SNPCData unit, int slots)
    {
        for (var slot = 0; slot < slots; slot++)
        {
            var (skill, level) = unit.Skill(slot);
            if (Row<SSkillData>("skill", skill) is { } levels && Row<SSkillDataSub>("subskill", levels.SubSkill(level)) is { } found)
                yield return found;
        }
    }
}
