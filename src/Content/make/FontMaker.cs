/*
 * Makes each font of the recipe by choosing its characters, cutting the whole font down to them
 * with hb-subset and, where asked, setting its line height. Make leads the way: Fetch brings the
 * package, CharactersOf collects the text, Run starts the outside program and FontLine changes the
 * bytes that come back. Packages, character files and results share one folder below the system's
 * temporary folder, where an unpacked package is found again by later runs. Failures of the
 * programs come out as RecipeException.
 */
using System.Diagnostics;
using System.Globalization;
using System.Text;

namespace Meridel.Content;

/// <summary>
/// Cuts fonts to the characters that the game needs, with hb-subset (Debian: libharfbuzz-bin). The whole fonts come
/// from the package registry, so this alone of all recipes needs the net.
/// </summary>
internal sealed class FontMaker
{
    /// <summary>
    /// Its presence also tells Fetch that a package is already unpacked, so each package has to
    /// contain a file of this name.
    /// </summary>
    private const string Licence = "LICENSE_FONT";

    private readonly string _content;
    private readonly string _folder = Path.Combine(Path.GetTempPath(), "meridel-fonts");
    private readonly Recipe _recipe;

    /// <summary>
    /// .NET knows the old code pages only after this registration, and AddCommon asks for encodings
    /// by name.
    /// </summary>
    static FontMaker() => Encoding.RegisterProvider(CodePagesEncodingProvider.Instance);

    public FontMaker(string content)
    {
        _content = content;
        _recipe = RecipeFile.Read<Recipe>(Path.Combine(content, "recipes"), "fonts");
    }

    public IEnumerable<string> Fonts => _recipe.Fonts.Keys;
    public IEnumerable<string> Packages => _recipe.Packages.Keys;

    /// <summary>Every licence asks to be shipped with its font.</summary>
    public byte[] LicenceOf(string package) => File.ReadAllBytes(Path.Combine(Fetch(package), Licence));

    public byte[] Make(string name)
    {
        var font = _recipe.Fonts[name];
        // Fetch has to run before the files below are written, since it also sees to it that the
        // shared folder exists.
        var source = Path.Combine(Fetch(font.Package), font.File);
        var characters = Path.Combine(_folder, $"{name}.txt");
        var result = Path.Combine(_folder, $"{name}.ttf");
        File.WriteAllText(characters, CharactersOf(font));

        // A font that names no sets gets "ascii", which the recipe must therefore define.
        var ranges = string.Join(',', (font.Characters ?? ["ascii"]).Select(set => _recipe.Characters[set]));
        // The += adds the ranges to the characters of the text file; a plain = would put them in
        // their place.
        Run(
            "hb-subset",
            _folder,
            $"--text-file={characters}",
            $"--unicodes+={ranges}",
            "--name-IDs=0,1,2,3,4,5,6,13,14",
            $"--output-file={result}",
            source);
        // The line height is set in these bytes only; the file in the folder stays as hb-subset
        // wrote it.
        var made = File.ReadAllBytes(result);
        if (font.Line is [var above, var below])
            FontLine.Set(made, above, below);

        return made;
    }

    /// <summary>
    /// The result may hold a character many times and in any order, as hb-subset takes it as a set.
    /// </summary>
    private string CharactersOf(FontRecipe font)
    {
        var text = new StringBuilder(font.Extra);
        if (font.Common is [var encoding, var first, var last, var cell])
            AddCommon(text, encoding, ParseByte(first), ParseByte(last), ParseByte(cell));

        foreach (var entry in font.Texts ?? [])
        {
            // An entry is a path alone or a path with a range of ids: "a.txt:100-200" takes the
            // lines whose first column is 100 to 200, both included.
            var (path, rows) = entry.Split(':') is [var file, var range] ? (file, range.Split('-')) : (entry, null);
            var source = Path.Combine(_content, path);
            if (!File.Exists(source))
                continue;

            foreach (var line in File.ReadLines(source))
            {
                // With a range, a line that does not start with a number, such as a heading, is
                // left out. A chosen line is added whole, with all its columns.
                if (rows is null || int.TryParse(line.Split('\t')[0], CultureInfo.InvariantCulture, out var id) &&
                    id >= int.Parse(rows[0], CultureInfo.InvariantCulture) && id <= int.Parse(rows[1], CultureInfo.InvariantCulture))
                    text.Append(line);
            }
        }

        return text.ToString();
    }

    // Encodings put the common characters into their first rows.
    private static void AddCommon(StringBuilder text, string encoding, int firstRow, int lastRow, int firstCell)
    {
        // Bytes without a meaning become an empty string, which the pattern below then turns down.
        var decoder = Encoding.GetEncoding(encoding, EncoderFallback.ReplacementFallback, new DecoderReplacementFallback(""));
        for (var row = firstRow; row <= lastRow; row++)
        {
            for (var cell = firstCell; cell < 0xff; cell++)
            {
                // Only a pair that gives exactly one character counts. Two bytes read as separate
                // characters, ASCII and the private use area are dropped.
                if (decoder.GetString([(byte)row, (byte)cell]) is [var character] && character > 0x7f
                    && !char.IsBetween(character, '\ue000', '\uf8ff'))
                    text.Append(character);
            }
        }
    }

    /// <summary>
    /// Takes bare digits without a prefix: "b0" gives 176.
    /// </summary>
    private static int ParseByte(string hex) => int.Parse(hex, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture);

    /// <summary>The unpacked package; it is kept for the next time.</summary>
    private string Fetch(string package)
    {
        var folder = Path.Combine(_folder, package);
        if (File.Exists(Path.Combine(folder, "package", Licence)))
            return Path.Combine(folder, "package");

        Directory.CreateDirectory(folder);
        // npm leaves the packed archive in the working folder, and its content unpacks into a
        // subfolder named "package".
        Run("npm", folder, "pack", "--silent", _recipe.Packages[package]);
        Run("tar", folder, "xzf", Path.GetFileName(Directory.GetFiles(folder, "*.tgz")[0]));
        return Path.Combine(folder, "package");
    }

    private static void Run(string program, string folder, params string[] arguments)
    {
        var start = new ProcessStartInfo(program, arguments)
        {
            WorkingDirectory = folder,
            RedirectStandardError = true,
            RedirectStandardOutput = true,
        };
        try
        {
            using var process = Process.Start(start)!;
            // The output is not needed but must be drained: a program blocks once its pipe is
            // full, and then the reading of its errors would never end.
            process.OutputDataReceived += (_, _) => { };
            process.BeginOutputReadLine();
            var errors = process.StandardError.ReadToEnd();
            process.WaitForExit();
            if (process.ExitCode != 0)
                throw new RecipeException($"{program} failed: {errors}");
        }
        catch (System.ComponentModel.Win32Exception e)
        {
            throw new RecipeException($"{program} cannot be started: {e.Message}");
        }
    }

    private sealed record Recipe(
        Dictionary<string, string> Packages, Dictionary<string, string> Characters, Dictionary<string, FontRecipe> Fonts);

    /// <summary>
    /// Package and Characters are keys into the dictionaries of Recipe. Common is an encoding,
    /// first row, last row and first cell, the last three in hex; Line is above and below. With any
    /// other count the two are ignored.
    /// </summary>
    private sealed record FontRecipe(
        string Package, string File, string[]? Characters = null, string[]? Common = null, string[]? Texts = null, string? Extra = null,
        float[]? Line = null);
}
