/*
 * Finds the first step on which two records of a battle differ and puts the difference into words.
 * The units of a step are one flat array, cut into chunks of Witness.Fields with the id in front.
 * Floats stay raw bits until they are printed, so even a difference in the last digit counts.
 */
using System.Globalization;
using System.Text;

namespace Duel;

using Battle = SortedList<int, (int[] Units, string Trace)>;

/// <summary>Two pictures of one battle.</summary>
internal static class Comparison
{
    /// <summary>Null when they are the same on every step; else the first step that differs, and the units.</summary>
    public static string? Differ(Battle one, Battle other, bool traces)
    {
        // Two empty records would otherwise pass as equal.
        if (one.Count == 0)
            return "there was no fight";

        // A SortedList runs in order of its keys, so the first difference found is the earliest.
        foreach (var (step, (units, trace)) in one)
        {
            if (!other.TryGetValue(step, out var picture))
                return $"only one has step {step} of {one.Keys[^1]} and {other.Keys.LastOrDefault()}";

            if (units.AsSpan().SequenceEqual(picture.Units))
                continue;

            var text = new StringBuilder($"first on step {step}: {Name(units, picture.Units)}");
            if (traces)
                text.Append($"\n  before: {one.GetValueOrDefault(step - 1).Trace}  one: {trace}  other: {picture.Trace}");

            return text.ToString();
        }

        // Every step of one was found in other, so only other can be longer.
        return one.Count == other.Count ? null : $"one ends on step {one.Keys[^1]}, the other on step {other.Keys[^1]}";
    }

    private static string Name(int[] one, int[] other)
    {
        var (left, right) = (ById(one), ById(other));
        // A unit that one side lacks counts as empty there and is therefore named.
        var units = left.Keys.Union(right.Keys).Where(id => !left.GetValueOrDefault(id, []).SequenceEqual(right.GetValueOrDefault(id, [])));
        // Id 0 holds no unit, so its fields are printed as plain integers. Id 0x10005 reads "unit
        // 1.5".
        return string.Join("; ", units.Select(id => id == 0
            ? $"random numbers and spares {string.Join(' ', left[0][1..])} or {string.Join(' ', right[0][1..])}"
            : $"unit {id >> 16}.{id & 0xffff} {Describe(left, id)} or {Describe(right, id)}"));
    }

    private static Dictionary<int, int[]> ById(int[] units) => units.Chunk(Witness.Fields).ToDictionary(unit => unit[0]);

    private static string Describe(Dictionary<int, int[]> units, int id)
    {
        if (!units.TryGetValue(id, out var unit))
            return "absent";

        // The states are bits and not a float, so they are printed from the untouched integer.
        var values = Array.ConvertAll(unit, BitConverter.Int32BitsToSingle);
        return string.Create(CultureInfo.InvariantCulture,
            $"at {values[1]:R} {values[2]:R}, {values[3]:R} points, {values[4]:R} degrees, states {unit[5]:x}");
    }
}
