using System.Text.Json;

namespace Meridel;

/// <summary>What the machine's native side tells: a JSON object, all of whose values are texts.</summary>
internal sealed class NativeAnswer
{
    private readonly JsonElement _values;

    private NativeAnswer(JsonElement values) => _values = values;

    /// <exception cref="InvalidDataException">There is no such text.</exception>
    public string this[string key] =>
        TextOf(key) ?? throw new InvalidDataException($"it has no text \"{key}\"");

    public string? Error => TextOf("error");

    /// <summary>What cannot be read is logged, and ends the reading.</summary>
    public static void Read(string json, Action<NativeAnswer> take)
    {
        try
        {
            using var document = JsonDocument.Parse(json);
            take(new NativeAnswer(document.RootElement));
        }
        catch (Exception e)
        {
            Repo.LogError($"Answer of the native side not taken: {e.Message}");
        }
    }

    private string? TextOf(string key) =>
        _values.TryGetProperty(key, out var value) && value.ValueKind == JsonValueKind.String ? value.GetString() : null;
}
