/*
 * Turns the command line into the settings of the game, starting from defaults and replacing them
 * pair by pair, so a later pair overrides an earlier one. The first pair that does not fit ends
 * the reading with false and a problem to print.
 */
using System.Globalization;

/// <summary>What the command line says.</summary>
internal sealed record StartOptions(string Package, int Width, int Height)
{
    /// <summary>In a file of its own, so that "./play --help" can show it without a build.</summary>
    public static string Help
    {
        get
        {
            using var text = new StreamReader(typeof(StartOptions).Assembly.GetManifestResourceStream("help.txt")!);
            return text.ReadToEnd().TrimEnd();
        }
    }

    public string Data { get => field ??= App.UsersFolder; init; }

    public static bool TryRead(string[] args, out StartOptions options, out string problem)
    {
        options = new(Path.Combine(AppContext.BaseDirectory, "..", "package"), 1280, 720);

        for (var i = 0; i < args.Length; i += 2)
        {
            // A last name without a value matches no case and so ends in the default, as not
            // understood.
            var value = i + 1 < args.Length ? args[i + 1] : "";
            switch (args[i])
            {
                case "--data" when value.Length > 0:
                    options = options with { Data = Path.GetFullPath(value) };
                    break;
                case "--package" when value.Length > 0:
                    options = options with { Package = Path.GetFullPath(value) };
                    break;
                case "--size" when TryReadSize(value, out var width, out var height):
                    options = options with { Width = width, Height = height };
                    break;
                default:
                    problem = $"Not understood: {args[i]} {value}";
                    return false;
            }
        }

        problem = "";
        return true;
    }

    /// <summary>
    /// "1280x720" gives 1280 and 720. Only digits pass, so a sign or a space fails, and so does a
    /// third part as in "1280x720x2". The height is set first because a failed width skips its
    /// parsing.
    /// </summary>
    private static bool TryReadSize(string text, out int width, out int height)
    {
        height = 0;
        return int.TryParse(text.Split('x')[0], NumberStyles.None, CultureInfo.InvariantCulture, out width)
            && text.Split('x') is [_, var second]
            && int.TryParse(second, NumberStyles.None, CultureInfo.InvariantCulture, out height)
            && width is >= 320 and <= 8192 && height is >= 180 and <= 8192;
    }
}
