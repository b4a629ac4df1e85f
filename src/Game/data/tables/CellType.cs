using static Meridel.DataTableDefine;

namespace Meridel;

internal delegate T CellParser<T>(ReadOnlySpan<char> cell);

/// <summary>What a type of column accepts. A cell that it refuses raises an exception.</summary>
internal abstract class CellType
{
    public static readonly CellType<bool> Bool = new(ColumnType.Bool, false, cell => CellNumber.Whole<int>(cell) != 0);
    public static readonly CellType<int> Int = new(ColumnType.Int, -1, cell => CellNumber.Whole<int>(cell));
    public static readonly CellType<uint> UInt = new(ColumnType.UInt, 0, cell => CellNumber.Whole<uint>(cell));
    public static readonly CellType<short> Short = new(ColumnType.Short, -1, cell => CellNumber.Whole<short>(cell));
    public static readonly CellType<ushort> UShort = new(ColumnType.UShort, 0, cell => CellNumber.Whole<ushort>(cell));
    public static readonly CellType<byte> Byte = new(ColumnType.Byte, 0, cell => CellNumber.Whole<byte>(cell));
    public static readonly CellType<sbyte> SByte = new(ColumnType.SByte, -1, cell => CellNumber.Whole<sbyte>(cell));
    public static readonly CellType<long> Long = new(ColumnType.Long, -1, cell => CellNumber.Whole<long>(cell));
    public static readonly CellType<ulong> ULong = new(ColumnType.ULong, 0, cell => CellNumber.Whole<ulong>(cell));
    public static readonly CellType<float> Float = new(ColumnType.Float, 0, cell => CellNumber.Real(cell));
    public static readonly CellType<string> String = new(ColumnType.String, "", cell => TextPool.Share(cell));

    private static readonly CellType[] All = [Bool, Int, UInt, Short, UShort, Byte, SByte, Long, ULong, Float, String];

    public abstract ColumnType Column { get; }
    public abstract Type Value { get; }

    /// <summary>What a script gets for a cell that is not there.</summary>
    public abstract object Default { get; }

    /// <summary>The type of a column, which must not be None.</summary>
    public static CellType Of(ColumnType column) => All[(int)column - 1];

    /// <summary>The type that fills a property of this class; enums are filled from their numbers.</summary>
    public static CellType Of(Type property)
    {
        var value = property.IsEnum ? property.GetEnumUnderlyingType() : property;
        foreach (var type in All)
        {
            if (type.Value == value)
                return type;
        }

        throw new NotSupportedException($"No column can fill a property of type {property}");
    }

    public abstract object Parse(ReadOnlySpan<char> cell);
}

/// <param name="column">The columns it reads.</param>
/// <param name="missing">Its <see cref="CellType.Default"/>.</param>
internal sealed class CellType<T>(ColumnType column, T missing, CellParser<T> parse) : CellType
{
    public override ColumnType Column => column;
    public override Type Value => typeof(T);
    public override object Default => missing!;
    public T Missing => missing;
    public CellParser<T> Parser => parse;

    public override object Parse(ReadOnlySpan<char> cell) => parse(cell)!;
}
