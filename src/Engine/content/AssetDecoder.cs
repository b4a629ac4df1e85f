using System.Text;

namespace Engine;

/// <summary>Makes something of an asset's bytes, on any thread.</summary>
internal static class AssetDecoder
{
    /// <summary>The asset itself; for objects and scenes their JsonDocument, since nodes belong to the main thread.</summary>
    /// <exception cref="InvalidDataException">The bytes are damaged.</exception>
    public static object Decode(AssetKind kind, string name, byte[] bytes)
    {
        var stem = Path.GetFileNameWithoutExtension(name);
        switch (kind)
        {
            case AssetKind.Object or AssetKind.Scene:
                try
                {
                    return ObjectReader.Parse(bytes);
                }
                catch (System.Text.Json.JsonException e)
                {
                    throw new InvalidDataException(e.Message, e);
                }

            case AssetKind.Picture:
                var texture = Texture.Decode(bytes) ?? throw new InvalidDataException("no picture that can be decoded");
                texture.Name = stem;
                return texture;

            case AssetKind.Model:
                return Model.Read(stem, bytes);
            case AssetKind.Sound:
                return Sound.FromFile(stem, bytes);
            case AssetKind.Font:
                return Font.FromFile(stem, bytes);
            case AssetKind.Shader:
                return Shader.FromSource(stem, Encoding.UTF8.GetString(bytes));
            default:
                return new RawAsset(bytes) { Name = stem };
        }
    }
}
