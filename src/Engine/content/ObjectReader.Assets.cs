/*
 * Builds the asset that a JSON file describes, choosing the way by its type name. ReadAsset sends
 * materials, sprites, clips and manifests to readers of their own, and makes other types by
 * reflection if they are data records. The begun callback hands the new object to the caller:
 * materials and data records before their contents are read, the others once they are made. Faults
 * go to Complain, and null comes back where no asset can be made.
 */
using System.Text.Json;

namespace Engine;

internal sealed partial class ObjectReader
{
    /// <summary>A picture as a sprite of its own.</summary>
    public static Sprite WholeSprite(Texture texture) =>
        new(texture, new Rect(0, 0, texture.Width, texture.Height), new Vector2(0.5f)) { Name = texture.Name };

    /// <summary>Fills a record whose class the caller knows.</summary>
    public DataAsset ReadData(DataAsset record, JsonElement root, Action<EngineObject>? begun = null)
    {
        // The name comes from the file, and is set before begun runs. At that moment the record
        // has no other values from the file, so the callback may keep it but not rely on its
        // fields.
        record.Name = Path.GetFileNameWithoutExtension(file);
        begun?.Invoke(record);
        FillObject(record, root, Place.Root);
        return record;
    }

    private EngineObject? ReadAsset(JsonElement root, string typeName, Action<EngineObject>? begun)
    {
        switch (typeName)
        {
            case nameof(Material):
                return ReadMaterial(root, begun);
            case nameof(Sprite):
                return Begin(ReadSprite(root), begun);
            case nameof(Clip):
                return Begin(ReadClip(root), begun);
            case nameof(BundleManifest):
                return Begin(BundleManifest.Read(root), begun);
        }

        if (FindType(typeName, Place.Root) is not { } type)
            return null;

        // DataAsset itself is refused along with unrelated types, since a class is no subclass of
        // itself. Abstract types are caught here because CreateInstance would throw on them. A
        // record needs a constructor without parameters.
        if (!type.IsSubclassOf(typeof(DataAsset)) || type.IsAbstract)
        {
            Complain(Place.Root, $"\"{typeName}\" is no data record");
            return null;
        }

        return ReadData((DataAsset)Activator.CreateInstance(type)!, root, begun);
    }

    /// <summary>
    /// Passes the asset on, so that it fits into a return. Begun is not told of an asset that could
    /// not be read.
    /// </summary>
    private static T? Begin<T>(T? asset, Action<EngineObject>? begun) where T : EngineObject
    {
        if (asset is not null)
            begun?.Invoke(asset);

        return asset;
    }

    /// <summary>
    /// "Shader", "Keywords", and the shader's own properties: a number, a colour, up to four numbers or the path of a
    /// texture. "_MainTex_Area" gives scale and offset of "_MainTex".
    /// </summary>
    private Material? ReadMaterial(JsonElement root, Action<EngineObject>? begun)
    {
        // Fetched ahead of the loop, wherever the key stands in the file: the constructor needs
        // the shader, and SetProperty asks it which properties exist.
        var shader = root.TryGetProperty("Shader", out var path)
            ? ReadValue(path, typeof(Shader), null, Place.Root.At("Shader")) as Shader
            : null;
        if (shader is null)
        {
            Complain(Place.Root, "a material needs a \"Shader\"");
            return null;
        }

        var material = new Material(shader) { Name = Path.GetFileNameWithoutExtension(file) };
        begun?.Invoke(material);
        // An unknown key is reported and the rest still read. "type" and "Shader" are passed over,
        // as they have been dealt with by now.
        foreach (var part in root.EnumerateObject())
        {
            var place = Place.Root.At(part.Name);
            if (part.Name == "Keywords")
            {
                foreach (var keyword in Read(part.Value, Array.Empty<string>(), place))
                    material.SetKeyword(keyword, true);
            }
            else if (part.Name.StartsWith('_'))
            {
                SetProperty(material, part.Name, part.Value, place);
            }
            else if (part.Name is not ("type" or "Shader"))
            {
                Complain(Place.Root, $"unknown key \"{part.Name}\" in Material");
            }
        }

        return material;
    }

    /// <summary>
    /// The JSON form of the value decides what is set, not the kind that the shader declares. Only
    /// the name is checked against the shader.
    /// </summary>
    private void SetProperty(Material material, string name, JsonElement value, Place place)
    {
        const string AreaEnd = "_Area";
        // "_MainTex_Area": [2, 2, 0.5, 0] sets scale (2, 2) and offset (0.5, 0) of "_MainTex". If
        // the value is not four numbers, the name is treated below as a property of its own.
        if (name.EndsWith(AreaEnd, StringComparison.Ordinal) && ReadFloats(value, 4) is [var width, var height, var x, var y])
        {
            material.SetArea(Shader.Id(name[..^AreaEnd.Length]), new Vector2(width, height), new Vector2(x, y));
            return;
        }

        var property = Shader.Id(name);
        if (!material.Shader.Has(property))
        {
            Complain(place.Parent!, $"unknown key \"{name}\": shader {material.Shader.Name} has no such property");
            return;
        }

        // The slash tells a path from a colour, so this test must come before the one for other
        // strings, or paths would be read as colours.
        if (value.ValueKind == JsonValueKind.String && value.GetString()!.StartsWith('/'))
            material.Set(property, ReadValue(value, typeof(Texture), null, place) as Texture);
        else if (value.ValueKind == JsonValueKind.Number)
            material.Set(property, Read(value, 0f, place));
        else if (value.ValueKind == JsonValueKind.String)
            material.Set(property, Read(value, Color.White, place));
        else
            material.Set(property, Read(value, Vector4.Zero, place));
    }

    /// <summary>The keys are the parameters of the constructor. Without "area" it is the whole texture.</summary>
    private Sprite? ReadSprite(JsonElement root)
    {
        Texture? texture = null;
        // Null means that no area was given, which a Rect of zeros could not tell apart. The
        // default needs the size of the texture, and that may come later in the file, so it is
        // worked out after the loop.
        Rect? area = null;
        var pivot = new Vector2(0.5f);
        var pixelsPerUnit = 100f;
        var border = Vector4.Zero;
        foreach (var part in root.EnumerateObject())
        {
            var place = Place.Root.At(part.Name);
            switch (part.Name)
            {
                case "texture":
                    texture = ReadValue(part.Value, typeof(Texture), null, place) as Texture;
                    break;
                case "area":
                    area = Read(part.Value, default(Rect), place);
                    break;
                case "pivot":
                    // The value so far goes in as the fallback, so the defaults stand only once,
                    // above the loop.
                    pivot = Read(part.Value, pivot, place);
                    break;
                case "pixelsPerUnit":
                    pixelsPerUnit = Read(part.Value, pixelsPerUnit, place);
                    break;
                case "border":
                    border = Read(part.Value, border, place);
                    break;
                case "type":
                    break;
                default:
                    Complain(Place.Root, $"unknown key \"{part.Name}\" in Sprite");
                    break;
            }
        }

        // Checked after the loop, so faults in the other keys are reported even when there is no
        // texture.
        if (texture is null)
        {
            Complain(Place.Root, "a sprite needs a \"texture\"");
            return null;
        }

        return new Sprite(texture, area ?? new Rect(0, 0, texture.Width, texture.Height), pivot, pixelsPerUnit, border)
        {
            Name = Path.GetFileNameWithoutExtension(file),
        };
    }
}
