namespace Engine;

/// <summary>How the bytes of an asset are read. Bundles store the numbers.</summary>
internal enum AssetKind : byte { Raw, Object, Picture, Model, Sound, Font, Shader, Scene }

internal static class AssetKinds
{
    // These have a file format each; all others can be written as an object.
    private static readonly Type[] FromOwnFiles =
    [
        typeof(RawAsset), typeof(Texture), typeof(Mesh), typeof(Sound), typeof(Font), typeof(Shader),
    ];

    /// <summary>What the extension tells. Scenes are the objects below "scenes/".</summary>
    public static AssetKind Of(string name) => Path.GetExtension(name).ToLowerInvariant() switch
    {
        ".json" when name.StartsWith("scenes/", StringComparison.OrdinalIgnoreCase) => AssetKind.Scene,
        ".json" or ".asset" => AssetKind.Object,
        ".png" or ".jpg" => AssetKind.Picture,
        ".glb" => AssetKind.Model,
        ".wav" or ".ogg" => AssetKind.Sound,
        ".ttf" or ".otf" => AssetKind.Font,
        ".glsl" => AssetKind.Shader,
        _ => AssetKind.Raw,
    };

    /// <summary>Whether an asset of that kind may give an object of the type. What an object file holds shows when it is read.</summary>
    public static bool CanBe(this AssetKind kind, Type type) => kind switch
    {
        AssetKind.Raw => type.IsAssignableFrom(typeof(RawAsset)),
        AssetKind.Object => Array.IndexOf(FromOwnFiles, type) < 0,
        AssetKind.Picture => type.IsAssignableFrom(typeof(Texture)) || type == typeof(Sprite),
        AssetKind.Model => type.IsAssignableFrom(typeof(Node)) || type == typeof(Clip) || type == typeof(Mesh),
        AssetKind.Sound => type.IsAssignableFrom(typeof(Sound)),
        AssetKind.Font => type.IsAssignableFrom(typeof(Font)),
        AssetKind.Shader => type.IsAssignableFrom(typeof(Shader)),
        _ => false,
    };
}
