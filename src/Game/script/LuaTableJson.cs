using System.Text.Json;
using System.Text.Json.Serialization;
using Lua;

namespace Meridel;

/// <summary>Writes a table of a script as an array when it holds a list and nothing else, or else as an object.</summary>
[NoOverrides]
internal sealed class LuaTableJson : JsonConverter<LuaTable>
{
    public override LuaTable Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
        throw new NotSupportedException();

    public override void Write(Utf8JsonWriter writer, LuaTable value, JsonSerializerOptions options)
    {
        var isList = HoldsOnlyList(value);
        if (isList)
            writer.WriteStartArray();
        else
            writer.WriteStartObject();

        foreach (var (key, item) in value)
        {
            if (!isList)
                writer.WritePropertyName(key.ToString());

            JsonSerializer.Serialize(writer, ScriptValue.ToObject(item, typeof(object)), options);
        }

        if (isList)
            writer.WriteEndArray();
        else
            writer.WriteEndObject();
    }

    // The table itself also counts names that were taken out again, and places that are empty.
    private static bool HoldsOnlyList(LuaTable table)
    {
        var count = 0;
        foreach (var _ in table)
            count++;

        return count > 0 && count == table.ArrayLength;
    }
}
