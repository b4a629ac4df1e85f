using System.Text.Json;

namespace Engine;

/// <summary>
/// Turns one JSON file into nodes, a data record, a material, a sprite or a clip. What it cannot use is skipped with a
/// complaint that names file and place.
/// </summary>
internal sealed partial class ObjectReader(string file, IAssetSource assets, int copyDepth = 0)
{
    // A template that is built from itself would never end.
    private const int DeepestCopy = 16;

    // Where node paths start: the only root of a template, or one of a scene's.
    private Node? _root;
    private List<Node>? _scene;
    private readonly List<(Component Component, JsonElement Values, Place Place)> _unfilled = [];

    /// <exception cref="JsonException">With the line of the fault.</exception>
    public static JsonDocument Parse(ReadOnlyMemory<byte> json)
    {
        TextEncoding.CheckJson(json.Span);
        return JsonDocument.Parse(json, new JsonDocumentOptions
        {
            CommentHandling = JsonCommentHandling.Skip,
            AllowTrailingCommas = true,
            AllowDuplicateProperties = false,
        });
    }

    /// <summary>
    /// Reads a file. <paramref name="begun"/> gets the object before it is filled, for files that refer back to this one.
    /// </summary>
    public EngineObject? Read(JsonElement root, Action<EngineObject>? begun = null)
    {
        if (root.ValueKind != JsonValueKind.Object)
        {
            Complain(Place.Root, "holds no object");
            return null;
        }

        return root.TryGetProperty("type", out var type)
            ? ReadAsset(root, type.ToString(), begun)
            : ReadTree(root, null, begun);
    }

    /// <summary>Reads the nodes of a scene as dormant trees.</summary>
    public List<Node> ReadScene(JsonElement scene, SceneSettings settings)
    {
        _scene = [];
        foreach (var part in Members(scene, Place.Root))
        {
            var place = Place.Root.At(part.Name);
            if (part.Name == "look")
                FillObject(settings, part.Value, place);
            else if (part.Name == "nodes")
                AddRoots(part.Value, place);
            else
                Complain(Place.Root, $"unknown key \"{part.Name}\" in a scene");
        }

        Fill();
        return _scene;
    }

    private void AddRoots(JsonElement nodes, Place place)
    {
        foreach (var (values, at) in Objects(nodes, place))
            _scene!.Add(BuildNode(values, null, null, at, null));
    }

    private Node ReadTree(JsonElement root, Node? parent, Action<EngineObject>? begun)
    {
        _root = BuildNode(root, null, parent, Place.Root, begun);
        Fill();
        return _root;
    }

    /// <summary>
    /// Makes a node with all below it, or changes one that a copied template or a model brought. Components stay
    /// empty until the whole tree stands, since they refer to its nodes.
    /// </summary>
    private Node BuildNode(JsonElement values, Node? node, Node? parent, Place place, Action<EngineObject>? begun)
    {
        if (node is null && values.TryGetProperty("from", out var from))
            node = CopyTemplate(from, parent, place.At("from"));

        node ??= Node.NewTemplate(place == Place.Root ? Path.GetFileNameWithoutExtension(file) : "Node", parent);
        begun?.Invoke(node);

        if (values.TryGetProperty("model", out var model))
            AddModel(node, model, place.At("model"));

        foreach (var part in values.EnumerateObject())
        {
            var at = place.At(part.Name);
            switch (part.Name)
            {
                case "name":
                    node.Name = Read(part.Value, node.Name, at);
                    break;
                case "active":
                    node.Active = Read(part.Value, node.Active, at);
                    break;
                case "tag":
                    node.Tag = Read(part.Value, node.Tag, at);
                    break;
                case "layer":
                    node.Layer = ReadLayer(part.Value, at);
                    break;
                case "position":
                    node.LocalPosition = Read(part.Value, node.LocalPosition, at);
                    break;
                case "angles":
                    node.LocalAngles = Read(part.Value, node.LocalAngles, at);
                    break;
                case "scale":
                    node.LocalScale = Read(part.Value, node.LocalScale, at);
                    break;
                case "components":
                    AddComponents(node, part.Value, at);
                    break;
                case "children":
                    AddChildren(node, part.Value, at);
                    break;
                case "from" or "model":
                    break;
                default:
                    Complain(place, $"unknown key \"{part.Name}\" in a node");
                    break;
            }
        }

        return node;
    }

    // An entry whose type a copied template or a model brought changes that component.
    private void AddComponents(Node node, JsonElement components, Place place)
    {
        var brought = new List<Component>(node.Components);
        foreach (var (values, at) in Objects(components, place))
        {
            var name = values.TryGetProperty("type", out var type) ? type.ToString() : "";
            if (FindType(name, at) is not { } found)
                continue;

            if (!found.IsSubclassOf(typeof(Component)) || found.IsAbstract)
            {
                Complain(at, $"\"{name}\" is no component");
                continue;
            }

            var component = brought.Find(c => c.GetType() == found);
            brought.Remove(component!);
            component ??= TryAdd(node, found, at);
            if (component is not null)
                _unfilled.Add((component, values, at));
        }
    }

    // One bad class must not cost the whole tree.
    private Component? TryAdd(Node node, Type type, Place place)
    {
        try
        {
            return node.AddDormant(type);
        }
        catch (Exception e)
        {
            Complain(place, $"{type.Name} cannot be made: {e.Message}");
            return null;
        }
    }

    // A child of the same name as one that a copied template or a model brought changes that one.
    private void AddChildren(Node node, JsonElement children, Place place)
    {
        var brought = new List<Node>();
        for (var i = 0; i < node.ChildCount; i++)
            brought.Add(node.Child(i));

        foreach (var (values, at) in Objects(children, place))
        {
            var isNew = values.TryGetProperty("from", out _) || !values.TryGetProperty("name", out _);
            var child = isNew ? null : brought.Find(c => values.GetProperty("name").ToString() == c.Name);
            brought.Remove(child!);
            BuildNode(values, child, node, at, null);
        }
    }

    private Node? CopyTemplate(JsonElement from, Node? parent, Place place)
    {
        var path = from.ToString();
        if (copyDepth == DeepestCopy)
        {
            Complain(place, $"\"{path}\" begins as a copy of itself");
            return null;
        }

        if (assets.FindObject(path) is not { } template)
        {
            Complain(place, $"there is no template \"{path}\"");
            return null;
        }

        return new ObjectReader(path, assets, copyDepth + 1).ReadTree(template, parent, null);
    }

    private void AddModel(Node node, JsonElement model, Place place)
    {
        var path = model.ToString();
        if (assets.FindModel(path) is { } found)
            found.AddTo(node, path, assets);
        else
            Complain(place, $"there is no model \"{path}\"");
    }

    private void Fill()
    {
        foreach (var (component, values, place) in _unfilled)
            FillObject(component, values, place);

        _unfilled.Clear();
    }

    private Type? FindType(string name, Place place)
    {
        var type = name.Length == 0 ? null : TypeNames.Find(name);
        if (type is null)
            Complain(place, name.Length == 0 ? "no \"type\"" : $"unknown type \"{name}\"");

        return type;
    }

    private void Complain(Place place, string fault) => assets.Complain(file, place, fault);
}
