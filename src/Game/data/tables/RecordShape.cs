using System.Reflection;
using System.Runtime.CompilerServices;
using static Meridel.DataTableDefine;

namespace Meridel;

/// <summary>How the rows of a table become records of a class: its n-th property takes the n-th column.</summary>
internal sealed class RecordShape(Type record)
{
    private RecordColumn[]? _columns;

    /// <summary>Made for the first row, since many tables have none.</summary>
    public RecordColumn[] Columns => _columns ??= MakeColumns();

    public object Create() => Activator.CreateInstance(record)!;

    private RecordColumn[] MakeColumns()
    {
        var properties = record.GetProperties(BindingFlags.Instance | BindingFlags.Public);
        // Reflection promises no order; tokens count in order of declaration.
        Array.Sort(properties, (a, b) => a.MetadataToken.CompareTo(b.MetadataToken));
        return Array.ConvertAll(properties, MakeColumn);
    }

    private RecordColumn MakeColumn(PropertyInfo property)
    {
        var type = CellType.Of(property.PropertyType);
        var column = typeof(RecordColumn<,>).MakeGenericType(record, type.Value);
        return (RecordColumn)Activator.CreateInstance(column, property, type)!;
    }
}

/// <summary>One property of a record class.</summary>
internal abstract class RecordColumn(PropertyInfo property, CellType type)
{
    public string Name => property.Name;

    /// <summary>The type that its column must have.</summary>
    public ColumnType Type { get; } = type.Column;

    /// <summary>An enum's value comes as its number.</summary>
    public object? Get(object record)
    {
        var value = property.GetValue(record);
        return value is Enum ? Convert.ChangeType(value, type.Value) : value;
    }

    /// <summary>Raises an exception when the cell does not suit the property.</summary>
    public abstract void Fill(object record, ReadOnlySpan<char> cell);
}

internal sealed class RecordColumn<TRecord, T>(PropertyInfo property, CellType<T> type) : RecordColumn(property, type)
    where TRecord : class
{
    private readonly Action<TRecord, T> _set = property.GetSetMethod(nonPublic: true)!.CreateDelegate<Action<TRecord, T>>();
    private readonly CellParser<T> _parse = type.Parser;

    public override void Fill(object record, ReadOnlySpan<char> cell) => _set(Unsafe.As<TRecord>(record), _parse(cell));
}
