using System.Globalization;

namespace Meridel;

/// <summary>
/// Numbers in cells. Nearly all are short and plain, and read here several times faster than by the
/// library, which takes the others.
/// </summary>
internal static class CellNumber
{
    private const int MostExact = 1 << 24; // up to here every whole number is a float

    private static readonly float[] Powers = [1, 10, 100, 1e3f, 1e4f, 1e5f, 1e6f, 1e7f, 1e8f];

    public static T Whole<T>(ReadOnlySpan<char> cell) where T : IBinaryInteger<T> =>
        TryRead(cell, out var digits, out var decimals) && decimals < 0
            ? T.CreateChecked(digits)
            : T.Parse(cell, NumberStyles.Integer, CultureInfo.InvariantCulture);

    public static float Real(ReadOnlySpan<char> cell)
    {
        // Both sides of the division are exact, so it rounds once, to the nearest float.
        if (TryRead(cell, out var digits, out var decimals) && Math.Abs(digits) <= MostExact)
            return digits / Powers[Math.Max(decimals, 0)];

        var number = float.Parse(cell, NumberStyles.Float, CultureInfo.InvariantCulture);
        return float.IsFinite(number) ? number : throw new OverflowException("Value was not a finite number.");
    }

    // All digits as one number, and how many of them follow the point; -1 without a point.
    private static bool TryRead(ReadOnlySpan<char> cell, out int digits, out int decimals)
    {
        digits = 0;
        decimals = -1;
        var isNegative = cell is ['-', ..];
        var first = isNegative ? 1 : 0;
        if ((uint)(cell.Length - first - 1) >= 9)
            return false;

        for (var i = first; i < cell.Length; i++)
        {
            var digit = (uint)cell[i] - '0';
            if (digit <= 9)
            {
                digits = 10 * digits + (int)digit;
            }
            else if (cell[i] == '.' && decimals < 0 && cell.Length > first + 1)
            {
                decimals = cell.Length - i - 1;
            }
            else
            {
                return false;
            }
        }

        if (isNegative)
            digits = -digits;
        return true;
    }
}
