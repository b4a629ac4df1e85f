using System.Text.RegularExpressions;

namespace Meridel;

/// <summary>The gestures that open the console. No code is built in: whoever wants one writes it into his settings.</summary>
/// <param name="Taps">Ninths of the screen, numbered as on a number pad.</param>
/// <param name="Fingers">How many fingers each touch has.</param>
/// <param name="Buttons">The order of "FLAG1" and "FLAG2".</param>
internal sealed record ConsoleCode(int[] Taps, int[] Fingers, int[] Buttons)
{
    /// <summary>None without the setting, or when it cannot be read.</summary>
    public static ConsoleCode? FromSettings()
    {
        const string Setting = "ConsoleCode";
        if (!Settings.Has(Setting))
            return null;

        var parts = Regex.Match(Settings.Get(Setting, ""), "^([1-9]{6}) ([1-5]{5}) ([12]{6})$");
        if (parts.Success)
            return new ConsoleCode(Digits(parts.Groups[1]), Digits(parts.Groups[2]), Digits(parts.Groups[3]));

        Repo.LogError($"No gesture opens the console: \"{Setting}\" needs six digits 1-9, five 1-5 and six 1-2, with blanks between");
        return null;
    }

    /// <summary>Of a point in pixels from the upper left corner; 0 outside the screen.</summary>
    public static int NinthAt(Vector2 point)
    {
        var third = point / App.ScreenSize * 3;
        var isInside = third is { X: >= 0 and < 3, Y: >= 0 and < 3 };
        return isInside ? 7 - 3 * (int)third.Y + (int)third.X : 0;
    }

    private static int[] Digits(Group part) => Array.ConvertAll(part.Value.ToCharArray(), digit => digit - '0');
}
