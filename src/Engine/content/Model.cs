using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>What a model file holds: nodes, meshes and clips, ready to be added below any node.</summary>
internal sealed class Model : EngineObject
{
    // Whoever still shows a mesh or plays a clip keeps the whole model, so that none of it is ever loaded twice.
    private static readonly ConditionalWeakTable<EngineObject, Model> Owners = [];

    /// <summary>Parents come before their children; the first ones have parent -1.</summary>
    public required ModelNode[] Nodes { get; init; }

    public required Clip[] Clips { get; init; }

    public static Model Read(string name, byte[] file)
    {
        var model = ModelReader.Read(name, file);
        foreach (var clip in model.Clips)
            Owners.Add(clip, model);

        foreach (var node in model.Nodes)
        {
            foreach (var part in node.Parts)
                Owners.Add(part.Mesh, model);
        }

        return model;
    }

    /// <summary>A clip or mesh by its name; without a name the first of its type.</summary>
    public EngineObject? Find(Type type, string name)
    {
        foreach (var clip in Clips)
        {
            if (type.IsInstanceOfType(clip) && (name.Length == 0 || name == clip.Name))
                return clip;
        }

        foreach (var node in Nodes)
        {
            foreach (var part in node.Parts)
            {
                if (type.IsInstanceOfType(part.Mesh) && (name.Length == 0 || name == part.Mesh.Name))
                    return part.Mesh;
            }
        }

        return null;
    }

    internal override void Unload()
    {
        foreach (var node in Nodes)
        {
            foreach (var part in node.Parts)
                part.Mesh.Unload();
        }
    }

    /// <summary>The model as a template of its own.</summary>
    public Node NewTemplate(string path, IAssetSource assets)
    {
        var template = Node.NewTemplate(Name, null);
        AddTo(template, path, assets);
        return template;
    }

    /// <summary>Adds nodes and drawables below a template, and a player with the clips to the template itself.</summary>
    /// <param name="path">Of the model: its materials lie beside it.</param>
    public void AddTo(Node template, string path, IAssetSource assets)
    {
        var nodes = new Node[Nodes.Length];
        for (var i = 0; i < nodes.Length; i++)
        {
            var source = Nodes[i];
            nodes[i] = Node.NewTemplate(source.Name, source.Parent < 0 ? template : nodes[source.Parent]);
            nodes[i].LocalPosition = source.Position;
            nodes[i].LocalRotation = source.Rotation;
            nodes[i].LocalScale = source.Scale;
        }

        for (var i = 0; i < nodes.Length; i++)
        {
            foreach (var part in Nodes[i].Parts)
            {
                var drawable = (SkinDrawable)nodes[i].AddDormant(typeof(SkinDrawable));
                drawable.Mesh = part.Mesh;
                drawable.Bones = Array.ConvertAll(part.Bones, bone => nodes[bone]);
                drawable.Shared = assets.Find(AssetPath.Beside(path, $"materials/{part.Material}"), typeof(Material)) as Material
                    ?? PlainLit();
            }
        }

        if (Clips.Length > 0)
            ((ClipPlayer)template.AddDormant(typeof(ClipPlayer))).Clips = [.. Clips];
    }

    /// <summary>The materials that the model wants, should they exist.</summary>
    public void EachMaterial(string path, Action<string> tell)
    {
        foreach (var node in Nodes)
        {
            foreach (var part in node.Parts)
                tell(AssetPath.Beside(path, $"materials/{part.Material}"));
        }
    }

    private static Material PlainLit() => new(Assets.BuiltIn<Shader>("Toon/Basic") ?? Shader.Grey);
}

internal sealed record ModelNode(string Name, int Parent, Vector3 Position, Quaternion Rotation, Vector3 Scale, ModelPart[] Parts);

/// <summary>Triangles with one material. Bones are indices of nodes, none for a rigid mesh.</summary>
internal sealed record ModelPart(Mesh Mesh, int[] Bones, string Material);
