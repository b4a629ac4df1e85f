/*
 * Decodes and loads the sources on demand, keeps the results, and turns what fails into faults.
 * Load and SceneOf build objects through an ObjectReader, which gets this object as its asset
 * source, so reading one file can load others in turn. The stack of files being read tells Refer
 * whose References a looked-up file belongs to. Those sets are complete only once every asset has
 * been through Check.
 */
using System.Text.Json;
using SkiaSharp;

namespace Meridel.Content;

/// <summary>
/// Loads every source just as the game will, so that what passes here can be shown there. On the way it notes who
/// needs whom.
/// </summary>
internal sealed class SourceAssets(Sources sources, Faults faults) : IAssetSource
{
    // Older graphics cards take no more.
    private const int WidestPicture = 8192;

    private readonly Dictionary<SourceFile, EngineObject?> _loaded = [];
    /// <summary>
    /// Null marks a file that could not be decoded, so its fault is noted only once.
    /// </summary>
    private readonly Dictionary<SourceFile, object?> _decoded = [];
    private readonly Dictionary<SourceFile, List<Node>> _scenes = [];
    /// <summary>
    /// The top is the file whose text is being read now.
    /// </summary>
    private readonly Stack<SourceFile> _reading = [];

    public void Check(SourceFile file)
    {
        // Raw files are not decoded here, so their contents raise no fault.
        if (file.Kind == AssetKind.Scene)
            SceneOf(file);
        else if (file.Kind != AssetKind.Raw)
            Load(file);
    }

    public Project ReadProject(SourceFile file)
    {
        var project = new Project();
        ReadText(file, (reader, json) => reader.ReadData(project, json));
        return project;
    }

    /// <summary>The asset of a file, null when that holds none of the type.</summary>
    public T? Get<T>(SourceFile? file) where T : EngineObject => file is null ? null : Load(file) as T;

    /// <summary>The roots of a scene, dormant.</summary>
    public List<Node> SceneOf(SourceFile file)
    {
        if (_scenes.TryGetValue(file, out var roots))
            return roots;

        // Stored before reading, so that a scene asked for again meanwhile gets this same list
        // instead of being read anew.
        _scenes.Add(file, roots = []);
        ReadText(file, (reader, json) => roots.AddRange(reader.ReadScene(json, new SceneSettings())));
        return roots;
    }

    /// <summary>The text of a template, record or scene.</summary>
    public JsonElement? JsonOf(SourceFile file) => (Decode(file) as JsonDocument)?.RootElement;

    public EngineObject? Find(string path, Type type)
    {
        // Refer comes first, so the file counts as needed even if its kind does not fit.
        if (Refer(path) is not { } file || !file.Kind.CanBe(type))
            return null;

        // One file can answer for several types: a picture asked for as a Sprite gives one made
        // from the whole texture, and a model gives the part that the path names, unless a Node is
        // wanted.
        var asset = Decode(file) switch
        {
            Texture texture when type == typeof(Sprite) => ObjectReader.WholeSprite(texture),
            Model model when type != typeof(Node) => model.Find(type, AssetPath.Split(path).Part),
            _ => Load(file),
        };
        return type.IsInstanceOfType(asset) ? asset : null;
    }

    public JsonElement? FindObject(string path) =>
        Refer(path) is { Kind: AssetKind.Object } file ? JsonOf(file) : null;

    public Model? FindModel(string path) => Refer(path) is { } file ? Decode(file) as Model : null;

    public void Complain(string file, Place place, string fault)
    {
        // Looked up without Refer, since a complaint must not make one file need another.
        var source = sources.Find(file)?.ToString() ?? file;
        faults.Add(place == Place.Root ? source : $"{source}: {place}", fault);
    }

    /// <summary>
    /// Notes the found file as needed by the one on top of the stack. Outside any reading nothing
    /// is noted, nor is a file's mention of itself.
    /// </summary>
    private SourceFile? Refer(string path)
    {
        var file = sources.Find(path);
        if (file is not null && _reading.TryPeek(out var reader) && reader != file)
            reader.References.Add(file);

        return file;
    }

    private void ReadText(SourceFile file, Action<ObjectReader, JsonElement> read)
    {
        if (Decode(file) is not JsonDocument json)
            return;

        // Readings nest: while a is read and loads b, b lies on top and collects its own needs;
        // the Pop gives the top back to a.
        _reading.Push(file);
        read(new ObjectReader(file.Asset, this), json.RootElement);
        _reading.Pop();
    }

    /// <summary>
    /// The reader reports an object as soon as it is begun. If a refers to b and b to a, b gets the
    /// unfinished a from the cache, and the loading ends.
    /// </summary>
    private EngineObject? Load(SourceFile file)
    {
        if (_loaded.TryGetValue(file, out var asset))
            return asset;

        // Known from its beginning on, since files may refer to each other.
        if (Decode(file) is JsonDocument)
            ReadText(file, (reader, json) => reader.Read(json, begun => _loaded[file] = begun));
        else if (Decode(file) is Model model)
            _loaded[file] = model.NewTemplate(file.Asset, this);
        else
            _loaded[file] = Decode(file) as EngineObject;

        // Null if the reader began no object.
        return _loaded.GetValueOrDefault(file);
    }

    private object? Decode(SourceFile file)
    {
        if (_decoded.TryGetValue(file, out var decoded))
            return decoded;

        try
        {
            decoded = AssetDecoder.Decode(file.Kind, file.Asset, file.Bytes);
        }
        catch (InvalidDataException e) when (e.InnerException is JsonException fault)
        {
            faults.Add(file, Faults.TextOf(fault));
        }
        catch (InvalidDataException e)
        {
            // A picture 9000 pixels wide is reported by its width; at 8192 or less, or if the file
            // is no picture, the decoder's own message stands.
            faults.Add(
                file,
                WidthOf(file) is > WidestPicture and var width ? $"is {width} pixels wide, more than {WidestPicture}" : e.Message);
        }

        return _decoded[file] = decoded;
    }

    /// <summary>
    /// Asked only after decoding failed. It gives 0 when no codec knows the bytes.
    /// </summary>
    private static int WidthOf(SourceFile file)
    {
        using var picture = SKCodec.Create(new MemoryStream(file.Bytes));
        return picture?.Info.Width ?? 0;
    }
}
