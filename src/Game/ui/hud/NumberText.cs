using System.Globalization;

namespace Meridel;

/// <summary>Whole numbers as texts. A battle shows the same few again and again, so each is made once.</summary>
internal static class NumberText
{
    private static readonly string?[] Known = new string?[10_000];

    public static string Of(int number) => (uint)number < Known.Length ? Known[number] ??= Write(number) : Write(number);

    private static string Write(int number) => number.ToString(CultureInfo.InvariantCulture);
}
