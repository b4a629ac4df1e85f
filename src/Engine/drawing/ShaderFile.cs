/*
 * Turns the comment lines at the top of a shader's text into settings, and finds out by text
 * search what else the shader uses. Read goes line by line until the first code, hands properties
 * and blend modes to their own readers, and settles depth writing last because it depends on the
 * blend. Unknown keys are skipped, while a bad blend or property throws InvalidDataException.
 */
using System.Globalization;

namespace Engine;

/// <summary>What the engine hands to a shader beside its properties.</summary>
[Flags]
internal enum ShaderNeeds { None = 0, Light = 1, Fog = 2, LightMap = 4, Time = 8 }

/// <summary>The header of a shader file: "// key: value" lines.</summary>
internal sealed class ShaderFile
{
    public string Name { get; private set; } = "";
    public List<ShaderProperty> Properties { get; } = [];
    public List<string> Keywords { get; } = [];
    public Blend Blend { get; private set; }
    public bool DepthTest { get; private set; } = true;
    public bool DepthWrite { get; private set; } = true;
    public bool Cull { get; private set; } = true;
    public ShaderNeeds Needs { get; private set; }

    public static ShaderFile Read(string name, string text)
    {
        var file = new ShaderFile { Name = name };
        // Stays null until a depth line appears, so that the blend can decide instead, wherever
        // its line stands.
        var writes = (bool?)null;
        foreach (var range in text.AsSpan().Split('\n'))
        {
            var line = text.AsSpan(range).Trim();
            if (!line.StartsWith("//"))
            {
                if (line.IsEmpty)
                    continue;
                // The first line of code ends the header; blank lines do not. Later comments are
                // never read as settings.
                break;
            }

            var colon = line.IndexOf(':');
            // An ordinary remark without a colon may stand between the settings.
            if (colon < 0)
                continue;

            var value = line[(colon + 1)..].Trim().ToString();
            switch (line[2..colon].Trim())
            {
                case "shader": file.Name = value; break;
                case "property": file.Properties.Add(ReadProperty(name, value)); break;
                case "keyword": file.Keywords.Add(value); break;
                case "blend": file.Blend = ReadBlend(name, value); break;
                // "off" neither tests nor writes, "write" does both, and any other word tests
                // without writing. An explicit line outweighs the blend: "blend: alpha" with
                // "depth: write" still writes.
                case "depth":
                    file.DepthTest = value != "off";
                    writes = value == "write";
                    break;
                case "cull": file.Cull = value != "off"; break;
            }
        }

        // What shows through must not hide what is drawn after it.
        file.DepthWrite = writes ?? file.Blend == Blend.None;
        file.Needs = ReadNeeds(text);
        return file;
    }

    /// <summary>
    /// Searches the whole text, comments included, so a mere mention counts as a need. "sunlit("
    /// contains "lit(" and thus asks for light too.
    /// </summary>
    private static ShaderNeeds ReadNeeds(string text) =>
        (text.Contains("lit(") ? ShaderNeeds.Light : 0)
        | (text.Contains("fogged(") ? ShaderNeeds.Fog : 0)
        | (text.Contains("lightMap(") ? ShaderNeeds.LightMap : 0)
        | (text.Contains("uSceneTime") ? ShaderNeeds.Time : 0);

    private static Blend ReadBlend(string shader, string value) => value switch
    {
        "none" => Blend.None,
        "alpha" => Blend.Alpha,
        "add" => Blend.Add,
        _ => throw new InvalidDataException($"Shader {shader}: blend \"{value}\" is none of none, alpha, add"),
    };

    private static ShaderProperty ReadProperty(string shader, string value)
    {
        var parts = value.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // The second word gives the kind; a missing or unknown one becomes null and is refused
        // below.
        PropertyKind? kind = parts.Length < 2 ? null : parts[1] switch
        {
            "float" => PropertyKind.Number,
            "vector" => PropertyKind.Vector,
            "color" => PropertyKind.Color,
            "texture" => PropertyKind.Texture,
            _ => null,
        };
        if (kind == null)
            throw new InvalidDataException($"Shader {shader}: property \"{value}\" needs a name and float, vector, color or texture");

        var id = Shader.Id(parts[0]);
        // A texture's third word names its default, white when left out.
        if (kind == PropertyKind.Texture)
            return new(id, PropertyKind.Texture, default, parts.Length > 2 ? parts[2] : "white");

        var numbers = new Vector4();
        // Numbers start at the third word. "_MaskArea vector 0 0 1 1" has six words and fills all
        // four components; "_Size float 2" gives (2, 0, 0, 0). Absent ones stay 0 and those beyond
        // four are ignored.
        for (var i = 0; i < Math.Min(4, parts.Length - 2); i++)
        {
            // The invariant culture keeps "0.5" readable on systems that write a decimal comma.
            if (!float.TryParse(parts[i + 2], NumberStyles.Float, CultureInfo.InvariantCulture, out var number))
                throw new InvalidDataException($"Shader {shader}: \"{parts[i + 2]}\" of property {parts[0]} is no number");
            numbers[i] = number;
        }

        return new(id, kind.Value, numbers);
    }
}
