using System.Globalization;

/// <summary>What the command line says.</summary>
internal sealed record StartOptions(string Package, int Width, int Height)
{
    public const string Help = """
        --data FOLDER      settings and account of their own, for a second player on this machine
        --package FOLDER   the built content
        --size 1280x720    of the window
        """;

    public string Data { get => field ??= App.UsersFolder; init; }

    public static bool TryRead(string[] args, out StartOptions options, out string problem)
    {
        options = new(Path.Combine(AppContext.BaseDirectory, "..", "package"), 1280, 720);

        for (var i = 0; i < args.Length; i += 2)
        {
            if (i + 1 == args.Length)
            {
                problem = $"{args[i]} needs a value";
                return false;
            }

            var value = args[i + 1];
            switch (args[i])
            {
                case "--data":
                    options = options with { Data = Path.GetFullPath(value) };
                    break;
                case "--package":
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

    private static bool TryReadSize(string text, out int width, out int height)
    {
        height = 0;
        return int.TryParse(text.Split('x')[0], NumberStyles.None, CultureInfo.InvariantCulture, out width)
            && text.Split('x') is [_, var second]
            && int.TryParse(second, NumberStyles.None, CultureInfo.InvariantCulture, out height)
            && width is >= 320 and <= 8192 && height is >= 180 and <= 8192;
    }
}
