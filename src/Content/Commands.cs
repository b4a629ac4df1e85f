/*
 * Reads the command line and runs the packing, making or publishing of content. Run takes the
 * options out of the arguments, and what is left are words for make or, for build, a mistake. The
 * result is the exit code: 0 for success, 1 when the builder reports faults, and 2 from Fail for
 * wrong usage, a bad setting or something not yet made.
 */
using System.Text.Json;

namespace Meridel.Content;

/// <summary>The command line.</summary>
internal static class Commands
{
    private const string Usage = """
        content build [--source content] --package FOLDER    packs the sources for the game
        content make [--source content] [WORD ...]           makes models, pictures and sounds from their recipes,
                                                             or only what has one of the words in its path;
                                                             fonts when asked for: content make font
        """ + "\n" + PublishCommand.Usage;

    private const int KeyDigits = 32;

    public static int Run(string[] args)
    {
        if (args is not [var command, .. var rest])
            return Fail(Usage);

        // Comes before the search for a source folder, so publishing gets its arguments untouched
        // and needs no such folder here.
        if (command == "publish")
            return PublishCommand.Run(rest);

        var source = TakeOption(ref rest, "--source") ?? "content";
        if (!Directory.Exists(source))
            return Fail($"There is no folder \"{source}\"");

        // The condition on "build" also removes the option from rest, so the length must be
        // checked after it. Anything left over leads to the usage text.
        return command switch
        {
            "build" when TakeOption(ref rest, "--package") is { } package && rest.Length == 0 => Build(source, package),
            "make" => Make(source, rest),
            _ => Fail(Usage),
        };
    }

    private static int Make(string source, string[] words)
    {
        try
        {
            foreach (var (path, content) in new Maker(source).Make(words))
            {
                var file = Path.Combine(source, path);
                // Equal content is not written again, so its file keeps its time and only real
                // changes are reported.
                if (File.Exists(file) && content.AsSpan().SequenceEqual(File.ReadAllBytes(file)))
                    continue;

                Directory.CreateDirectory(Path.GetDirectoryName(file)!);
                File.WriteAllBytes(file, content);
                Console.WriteLine($"made {path}");
            }

            return 0;
        }
        catch (RecipeException e)
        {
            return Fail(e.Message);
        }
    }

    private static int Build(string source, string package)
    {
        var settings = Path.Combine(source, Builder.SettingsFile);
        // Must come before the build, because it sets the key with which the function given to the
        // builder encrypts. Null means success here.
        if (ReadDataKey(settings) is { } problem)
            return Fail($"error: {settings}: {problem}");

        // Scripts and tables travel in the game's own container.
        var builder = new Builder(source, package, (_, content) => LuaCrypto.Encrypt(content)!);
        var faults = builder.Build();
        // Warnings are printed but do not change the exit code.
        foreach (var warning in builder.Warnings)
            Console.Error.WriteLine($"warning: {warning}");

        if (faults.Count == 0)
            return 0;

        // What was not made is missed in many places.
        if (FindMissing(source) is { } missing)
            return Fail($"error: {missing}");

        foreach (var fault in faults)
            Console.Error.WriteLine($"error: {fault}");

        return 1;
    }

    /// <returns>The command that makes what has a recipe and was never made, or null.</returns>
    private static string? FindMissing(string source)
    {
        if (!Directory.Exists(Path.Combine(source, "recipes")))
            return null;

        try
        {
            // The pattern matches only a list with at least one entry. For "models" and "audio"
            // the command ends in "make models audio".
            return new Maker(source).Missing() is [_, ..] missing
                ? $"not made yet, so run: dotnet run -c Release --project src/Content -- make {string.Join(' ', missing)}"
                : null;
        }
        catch (RecipeException e)
        {
            // A broken recipe takes the same way out: its message is shown as the error in place
            // of a command.
            return e.Message;
        }
    }

    /// <returns>Why the cipher has got no key, or null.</returns>
    private static string? ReadDataKey(string settingsFile)
    {
        try
        {
            using var settings = ObjectReader.Parse(File.ReadAllBytes(settingsFile));
            var key = settings.RootElement.TryGetProperty("DataKey", out var text) ? text.ToString() : "";
            // A missing key counts as empty text and fails here. The digits are checked before the
            // conversion, whose FormatException is not caught below; 32 digits give 16 bytes.
            if (key.Length != KeyDigits || !key.All(char.IsAsciiHexDigit))
                return $"needs a \"DataKey\" of {KeyDigits} hexadecimal digits";

            LuaCrypto.Key = Convert.FromHexString(key);
            return null;
        }
        catch (FileNotFoundException)
        {
            return "is missing";
        }
        catch (JsonException e)
        {
            return Faults.TextOf(e);
        }
    }

    private static int Fail(string text)
    {
        Console.Error.WriteLine(text);
        return 2;
    }

    /// <summary>
    /// Cuts the first option of this name and its value out of args: from "--source art horn" it
    /// returns "art" and leaves "horn". Without the name, or with nothing after it, it returns null
    /// and args stays as it was. A repeated option stays in args.
    /// </summary>
    private static string? TakeOption(ref string[] args, string name)
    {
        var index = Array.IndexOf(args, name);
        if (index < 0 || index + 1 >= args.Length)
            return null;

        var value = args[index + 1];
        args = [.. args[..index], .. args[(index + 2)..]];
        return value;
    }
}
