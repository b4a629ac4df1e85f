using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Engine;

/// <summary>
/// The settings as they lie in the data folder: one file with a group for each kind of value, and one with the key of
/// the protected ones. The window waits for them, so they are read and written by hand: a serialiser takes 40 ms to
/// get ready.
/// </summary>
internal static partial class SettingsFile
{
    private const string FileName = "settings.json", KeyFileName = "settings.key";
    private const string Integers = "integers", Floats = "floats", Texts = "texts", Protected = "protected";
    private const int Nonce = 12, Tag = 16; // bytes before a sealed value

    // A damaged file may be long, so no part of it is searched again from each quote in it: names have no escaped ones.
    private const string AnyName = @"""[^""\\\x00-\x1F]+""";
    private const string AnyText = @"""(?:[^""\\\x00-\x1F]|\\[""\\/bfnrt]|\\u[0-9A-Fa-f]{4})*""(?!\w|\s*:)"; // else it is a name
    private const string AnyNumber = @"-?(?:0|[1-9][0-9]*)(?:\.[0-9]+)?(?:[Ee][+-]?[0-9]+)?(?!,?[\w.])"; // "0,5" is none
    private const string Remark = @"//[^\r\n]*";
    private const string Setting = $@"{AnyName}\s*:\s*(?:{AnyText}|{AnyNumber})";

    /// <summary>What players who edit the file leave in it.</summary>
    private static readonly JsonDocumentOptions ByHand = new()
    {
        AllowTrailingCommas = true,
        CommentHandling = JsonCommentHandling.Skip,
    };

    /// <summary>
    /// Values are int, float or string. The keys of protected ones are added to the set, and a line for all that is
    /// damaged to the faults.
    /// </summary>
    /// <exception cref="IOException">One of the two files is there, and cannot be opened.</exception>
    public static Dictionary<string, object> Read(string folder, HashSet<string> protectedKeys, List<string> faults)
    {
        var values = new Dictionary<string, object>();
        var path = Path.Combine(folder, FileName);
        var sealedTexts = new Dictionary<string, string>();
        if (StoredFile.ReadText(path) is not { } content)
            return values;

        try
        {
            using var file = JsonDocument.Parse(content, ByHand);
            Take(file.RootElement, values, sealedTexts, faults);
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            // The latter means that there is no group at all, or a name with half a character in it.
            faults.Add($"{path} is damaged and will be kept as {StoredFile.Aside}: {e.Message}");
            using var file = JsonDocument.Parse(Repair(content), ByHand);
            Take(file.RootElement, values, sealedTexts, []);
        }

        if (sealedTexts.Count > 0)
            OpenAll(folder, sealedTexts, values, protectedKeys, faults);

        return values;
    }

    private static void Take(
        JsonElement file, Dictionary<string, object> values, Dictionary<string, string> sealedTexts, List<string> faults)
    {
        foreach (var group in file.EnumerateObject())
        {
            var isKnown = group.Name is Integers or Floats or Texts or Protected;
            if (!isKnown || group.Value.ValueKind != JsonValueKind.Object)
                faults.Add($"\"{group.Name}\" is no group of settings in {FileName}");

            JsonProperty[] settings = group.Value.ValueKind switch
            {
                JsonValueKind.Object => [.. group.Value.EnumerateObject()],
                JsonValueKind.Number or JsonValueKind.String => [group], // it has slipped out of its group
                _ => [],
            };
            foreach (var setting in settings)
            {
                try
                {
                    Take(group.Name, setting, values, sealedTexts);
                }
                catch (Exception e) when (e is InvalidOperationException or FormatException)
                {
                    faults.Add($"Setting \"{setting.Name}\" is lost, it is none of the {group.Name}: {e.Message}");
                }
            }
        }
    }

    private static void Take(
        string group, JsonProperty setting, Dictionary<string, object> values, Dictionary<string, string> sealedTexts)
    {
        var (key, value) = (setting.Name, setting.Value);
        switch (group)
        {
            case Integers:
                values[key] = value.GetInt32();
                break;
            case Floats:
                values[key] = FloatOf(value);
                break;
            case Texts:
                values[key] = value.GetString() ?? "";
                break;
            case Protected:
                sealedTexts[key] = value.GetString() ?? "";
                break;

            // Where the group's name is wrong or gone, a setting shows by itself what it is. A text may be a sealed one.
            default:
                if (value.ValueKind == JsonValueKind.Number)
                    values[key] = value.TryGetInt32(out var integer) ? (object)integer : value.GetSingle();
                else
                    values[key] = sealedTexts[key] = value.GetString() ?? "";

                break;
        }
    }

    /// <summary>What has gone wrong, or null.</summary>
    public static Exception? Write(string folder, Dictionary<string, object> values, HashSet<string> protectedKeys, bool keepOld)
    {
        try
        {
            byte[]? secret = null;
            using var content = new MemoryStream();
            using (var json = new Utf8JsonWriter(content, new JsonWriterOptions { Indented = true }))
            {
                json.WriteStartObject();
                foreach (var group in (ReadOnlySpan<string>)[Integers, Floats, Texts, Protected])
                {
                    json.WriteStartObject(group);
                    foreach (var (key, value) in values)
                    {
                        if (group != GroupOf(key, value, protectedKeys))
                            continue;

                        if (group == Protected)
                            json.WriteString(key, Seal(secret ??= SecretForWriting(folder), key, value));
                        else if (value is int integer)
                            json.WriteNumber(key, integer);
                        else if (value is float number && float.IsFinite(number))
                            json.WriteNumber(key, number);
                        else
                            json.WriteString(key, Convert.ToString(value, CultureInfo.InvariantCulture));
                    }

                    json.WriteEndObject();
                }

                json.WriteEndObject();
            }

            StoredFile.Replace(Path.Combine(folder, FileName), content.ToArray(), keepOld, isPrivate: true);
            return null;
        }
        catch (Exception e) when (StoredFile.IsFault(e))
        {
            EngineLog.Write(LogKind.Error, $"Settings not saved in {folder}: {e.Message}");
            return e;
        }
    }

    // All settings that can be recognised, without their groups. The keys to the player's accounts are among them, and a slip
    // elsewhere must not cost him those.
    private static string Repair(string content)
    {
        var repaired = new StringBuilder("{");
        foreach (Match part in RemarkOrSetting().Matches(content))
        {
            if (!part.Value.StartsWith('/'))
                repaired.Append(part.Value).Append(',');
        }

        return repaired.Append('}').ToString();
    }

    [GeneratedRegex($"{Remark}|{Setting}")]
    private static partial Regex RemarkOrSetting();

    private static void OpenAll(
        string folder, Dictionary<string, string> sealedTexts, Dictionary<string, object> values, HashSet<string> protectedKeys,
        List<string> faults)
    {
        var secret = Usable(StoredFile.Read(Path.Combine(folder, KeyFileName)));
        foreach (var (key, text) in sealedTexts)
        {
            if (secret is not null && Open(secret, key, text) is { } value)
                values[key] = value;
            else if (values.ContainsKey(key))
                continue; // it is no sealed one
            else
                faults.Add($"Setting \"{key}\" is lost, {KeyFileName} does not open it");

            protectedKeys.Add(key);
        }
    }

    private static string GroupOf(string key, object value, HashSet<string> protectedKeys) =>
        protectedKeys.Contains(key) ? Protected : value switch { int => Integers, float => Floats, _ => Texts };

    // JSON has no numbers for infinity and its like, so these are texts.
    private static float FloatOf(JsonElement value) =>
        value.ValueKind == JsonValueKind.String ? float.Parse(value.GetString()!, CultureInfo.InvariantCulture) : value.GetSingle();

    private static byte[]? Usable(byte[]? secret) => secret is { Length: 32 } ? secret : null;

    // The game is running: a file that is held now is tried again at the next saving.
    private static byte[] SecretForWriting(string folder)
    {
        var path = Path.Combine(folder, KeyFileName);
        if (Usable(StoredFile.ReadNow(path)) is { } secret)
            return secret;

        secret = RandomNumberGenerator.GetBytes(32);
        StoredFile.Replace(path, secret, keepOld: true, isPrivate: true);
        return secret;
    }

    /// <summary>
    /// Base64 of nonce, tag and cipher text. The plain text is the value after a letter for its kind; the key's name is
    /// sealed in, so that no value can be put in another's place.
    /// </summary>
    private static string Seal(byte[] secret, string key, object value)
    {
        var plain = Encoding.UTF8.GetBytes(value switch
        {
            int integer => "i" + integer.ToString(CultureInfo.InvariantCulture),
            float number => "f" + number.ToString("R", CultureInfo.InvariantCulture),
            _ => "t" + value,
        });

        var box = new byte[Nonce + Tag + plain.Length];
        RandomNumberGenerator.Fill(box.AsSpan(0, Nonce));
        using var aes = new AesGcm(secret, Tag);
        aes.Encrypt(
            box.AsSpan(0, Nonce), plain, box.AsSpan(Nonce + Tag), box.AsSpan(Nonce, Tag), Encoding.UTF8.GetBytes(key));
        return Convert.ToBase64String(box);
    }

    private static object? Open(byte[] secret, string key, string sealedText)
    {
        try
        {
            var box = Convert.FromBase64String(sealedText);
            if (box.Length <= Nonce + Tag)
                return null;

            var plain = new byte[box.Length - Nonce - Tag];
            using var aes = new AesGcm(secret, Tag);
            aes.Decrypt(
                box.AsSpan(0, Nonce), box.AsSpan(Nonce + Tag), box.AsSpan(Nonce, Tag), plain, Encoding.UTF8.GetBytes(key));
            var text = Encoding.UTF8.GetString(plain.AsSpan(1));
            return (char)plain[0] switch
            {
                'i' => int.Parse(text, CultureInfo.InvariantCulture),
                'f' => float.Parse(text, CultureInfo.InvariantCulture),
                _ => text,
            };
        }
        catch (Exception e) when (e is FormatException or CryptographicException)
        {
            return null;
        }
    }
}
