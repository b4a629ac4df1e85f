namespace Engine;

using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;

/// <summary>The settings as they lie in the data folder: one file of values, and one with the key of the protected ones.</summary>
internal sealed class SettingsFile
{
    private const string FileName = "settings.json", KeyFileName = "settings.key";
    private const int Nonce = 12, Tag = 16; // bytes before a sealed value

    public Dictionary<string, int> Integers { get; init; } = [];
    public Dictionary<string, float> Floats { get; init; } = [];
    public Dictionary<string, string> Texts { get; init; } = [];

    /// <summary>Sealed values, see <see cref="Seal"/>.</summary>
    public Dictionary<string, string> Protected { get; init; } = [];

    /// <summary>Values are int, float or string. The keys of protected ones are added to the set.</summary>
    public static Dictionary<string, object> Read(string folder, HashSet<string> protectedKeys)
    {
        var values = new Dictionary<string, object>();
        var path = Path.Combine(folder, FileName);
        if (!File.Exists(path))
            return values;

        SettingsFile file;
        try
        {
            file = JsonSerializer.Deserialize(File.ReadAllBytes(path), SettingsJson.Default.SettingsFile)
                ?? throw new JsonException("it is empty");
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            File.Move(path, path + ".bad", overwrite: true);
            EngineLog.Write(LogKind.Error, $"Settings start anew, {path} could not be read and is kept as .bad: {e.Message}");
            return values;
        }

        foreach (var (key, value) in file.Integers)
            values[key] = value;
        foreach (var (key, value) in file.Floats)
            values[key] = value;
        foreach (var (key, value) in file.Texts)
            values[key] = value;

        if (file.Protected.Count == 0)
            return values;

        var secret = ReadSecret(folder);
        foreach (var (key, text) in file.Protected)
        {
            protectedKeys.Add(key);
            if (secret is not null && Open(secret, key, text) is { } value)
                values[key] = value;
            else
                EngineLog.Write(LogKind.Error, $"Setting \"{key}\" is lost, {KeyFileName} does not open it");
        }

        return values;
    }

    public static bool Write(string folder, Dictionary<string, object> values, HashSet<string> protectedKeys)
    {
        try
        {
            var file = new SettingsFile();
            byte[]? secret = null;
            foreach (var (key, value) in values)
            {
                if (protectedKeys.Contains(key))
                    file.Protected[key] = Seal(secret ??= ReadSecret(folder) ?? MakeSecret(folder), key, value);
                else if (value is int integer)
                    file.Integers[key] = integer;
                else if (value is float number)
                    file.Floats[key] = number;
                else
                    file.Texts[key] = (string)value;
            }

            WritePrivate(folder, FileName, JsonSerializer.SerializeToUtf8Bytes(file, SettingsJson.Default.SettingsFile));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Write(LogKind.Error, $"Settings not saved in {folder}: {e.Message}");
            return false;
        }
    }

    private static byte[]? ReadSecret(string folder)
    {
        var path = Path.Combine(folder, KeyFileName);
        var secret = File.Exists(path) ? File.ReadAllBytes(path) : [];
        return secret.Length == 32 ? secret : null;
    }

    private static byte[] MakeSecret(string folder)
    {
        var secret = RandomNumberGenerator.GetBytes(32);
        WritePrivate(folder, KeyFileName, secret);
        return secret;
    }

    private static void WritePrivate(string folder, string name, byte[] content)
    {
        using var file = new AtomicFile(Path.Combine(folder, name), isPrivate: true);
        file.Stream.Write(content);
        file.Commit();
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

[JsonSourceGenerationOptions(
    WriteIndented = true, NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
    PropertyNamingPolicy = JsonKnownNamingPolicy.CamelCase, RespectNullableAnnotations = true)]
[JsonSerializable(typeof(SettingsFile))]
internal sealed partial class SettingsJson : JsonSerializerContext;
