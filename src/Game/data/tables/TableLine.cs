using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Meridel;

/// <summary>A line cut into its cells, empty ones included.</summary>
internal readonly ref struct TableLine
{
    private const int Step = 16;

    private readonly ReadOnlySpan<int> _ends; // the first is the end of nothing, so that each cell has one before it

    /// <param name="ends">Room for the ends of all cells that will be asked for, and one more. Others are left out.</param>
    public TableLine(ReadOnlySpan<char> text, Span<int> ends)
    {
        Text = text;
        ends[0] = -1;
        var count = 1;
        var letters = MemoryMarshal.Cast<char, ushort>(text);
        for (var start = 0; start < letters.Length && count < ends.Length; start += Step)
        {
            var tabs = TabsIn(letters[start..]);
            for (; tabs != 0 && count < ends.Length; tabs &= tabs - 1)
                ends[count++] = start + BitOperations.TrailingZeroCount(tabs);
        }

        if (count < ends.Length)
            ends[count++] = text.Length;
        _ends = ends[..count];
    }

    // One bit for each of the next letters.
    private static uint TabsIn(ReadOnlySpan<ushort> letters)
    {
        if (letters.Length >= Step)
            return Vector256.Equals(Vector256.Create(letters), Vector256.Create((ushort)'\t')).ExtractMostSignificantBits();

        var tabs = 0u;
        for (var i = 0; i < letters.Length; i++)
            tabs |= letters[i] == '\t' ? 1u << i : 0;
        return tabs;
    }

    public ReadOnlySpan<char> Text { get; }
    public int Count => _ends.Length - 1;
    public ReadOnlySpan<char> this[int cell] => Text[(_ends[cell] + 1).._ends[cell + 1]];
}
