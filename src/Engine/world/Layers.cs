/*
 * Turns layer names into numbers and bit masks through one replaceable list, in which a name's
 * place is its number.
 */
namespace Engine;

public static class Layers
{
    /// <summary>All but layer 2, "IgnoreRays".</summary>
    public const int ForRays = ~(1 << 2);

    /// <summary>
    /// "IgnoreRays" must stay at place 2, the bit that ForRays clears.
    /// </summary>
    private static readonly string[] BuiltIn = ["Default", "", "IgnoreRays"];
    private static IReadOnlyList<string> _names = BuiltIn;

    /// <summary>-1: there is no such layer.</summary>
    public static int Number(string name)
    {
        for (var i = 0; i < _names.Count; i++)
        {
            // Unnamed layers are "", so without the length test Number("") would give 1 here, not
            // -1.
            if (_names[i] == name && name.Length > 0)
                return i;
        }

        return -1;
    }

    /// <summary>Unknown names add nothing.</summary>
    public static int Mask(params ReadOnlySpan<string> names)
    {
        var mask = 0;
        foreach (var name in names)
        {
            // With the built-in names, "Default" and "IgnoreRays" give 1 | 4 = 5.
            if (Number(name) is >= 0 and var number)
                mask |= 1 << number;
        }

        return mask;
    }

    /// <summary>Names by number, from project.json.</summary>
    internal static void Define(IReadOnlyList<string> names) => _names = names;

    internal static void Reset() => _names = BuiltIn;
}
