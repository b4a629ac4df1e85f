/*
 * Packs cells into 32-bit words, cell 0 in the lowest bit of the first.
 */
namespace Meridel;

/// <summary>Yes or no for every cell, one bit each.</summary>
public sealed class BitGrid
{
    public int Length;
    public uint[] Bits = [];

    public BitGrid() { }

    public BitGrid(bool[] cells)
    {
        Length = cells.Length;
        // Rounds up: 33 cells need two words.
        Bits = new uint[(Length + 31) / 32];
        for (var i = 0; i < Length; i++)
            this[i] = cells[i];
    }

    public bool this[int index]
    {
        // A shift uses only the index's low five bits: cell 37 is bit 5 of word 1.
        get => (Bits[index >> 5] >> index & 1) != 0;
        set
        {
            if (value)
                Bits[index >> 5] |= 1u << index;
            else
                Bits[index >> 5] &= ~(1u << index);
        }
    }

    public BitGrid Clone() => new() { Length = Length, Bits = [.. Bits] };
}
