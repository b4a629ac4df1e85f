/*
 * Pairs the path of each file to be made with a function that makes it, so that the work is done
 * only for files that are wanted. List sets up the makers and yields the pairs. Make picks pairs
 * by words in their paths and runs the functions one at a time, as its caller enumerates. Missing
 * runs none of them and only looks for the paths on disk.
 */
namespace Meridel.Content;

/// <summary>Makes from recipes what nobody draws by hand. The results are committed.</summary>
internal sealed class Maker(string content)
{
    private const string FontFolder = "font/game/";

    private readonly string _recipes = Path.Combine(content, "recipes");

    /// <summary>
    /// Path below content/ and bytes of everything whose path contains one of the words; without words, of all but the
    /// fonts.
    /// </summary>
    public IEnumerable<(string Path, byte[] Content)> Make(params string[] words)
    {
        // The whole list is built first, so that an unknown word stops everything before a file is
        // made. In an iterator even this check waits until the caller starts to enumerate.
        var all = List().ToList();
        if (Array.Find(words, word => !all.Exists(made => made.Path.Contains(word))) is { } unknown)
            throw new RecipeException($"no recipe makes a file with \"{unknown}\" in its path");

        foreach (var (path, make) in all)
        {
            // Fonts need the net, so they are made only for those who ask.
            if (words.Length == 0 ? path.StartsWith(FontFolder) : !words.Any(path.Contains))
                continue;

            // Declared out here because C# allows no yield return inside a try that has a catch.
            byte[] bytes;
            try
            {
                bytes = make();
            }
            catch (RecipeException e)
            {
                throw new RecipeException($"{path}: {e.Message}");
            }

            yield return (path, bytes);
        }
    }

    /// <summary>Paths below content/ of what has a recipe, but was never made.</summary>
    public List<string> Missing() =>
        [.. List().Select(made => made.Path).Where(path => !File.Exists(Path.Combine(content, path)))];

    private IEnumerable<(string Path, Func<byte[]> Make)> List()
    {
        var palette = new Palette(_recipes);
        yield return ("models/textures/palette.png", palette.Draw);
        foreach (var (path, draw) in new Pictures(palette).All.Concat(EffectPictures.All))
            yield return (path, draw);

        var icons = new IconMaker(_recipes, palette);
        foreach (var card in icons.Cards)
            yield return ($"textures/selectbattle/{card}.png", () => icons.DrawCard(card));

        foreach (var icon in icons.Plain)
            yield return ($"textures/ui/icons/{icon}.png", () => icons.DrawPlain(icon));

        foreach (var status in icons.Statuses)
            yield return ($"textures/effects/hud/status_{status}.png", () => icons.DrawStatus(status));

        var sounds = new SoundMaker(RecipeFile.Read<SoundBook>(_recipes, "sounds"));
        foreach (var sound in sounds.Sounds)
            yield return ($"audio/{sound}.wav", () => sounds.MakeSound(sound));

        foreach (var piece in sounds.Music)
            yield return ($"audio/{piece}.wav", () => sounds.MakeMusic(piece));

        var fonts = new FontMaker(content);
        foreach (var font in fonts.Fonts)
            yield return ($"{FontFolder}{font}.ttf", () => fonts.Make(font));

        foreach (var package in fonts.Packages)
            yield return ($"{FontFolder}{package}_licence.txt", () => fonts.LicenceOf(package));

        var models = Path.Combine(_recipes, "models");
        // Subfolders are not searched: a recipe such as "parts/soldier" can be a base or a copy,
        // but gives no file of its own. Ordinal order is the same on every machine.
        foreach (var file in Directory.GetFiles(models, "*.json").Order(StringComparer.Ordinal))
        {
            var name = Path.GetFileNameWithoutExtension(file);
            // The recipe is read only when this function runs, so its errors reach the catch in
            // Make and get the path put before them.
            yield return ($"models/{name}.glb", () => new ModelMaker(ModelRecipe.Read(models, name), palette, models).Make());
        }
    }
}
