/*
 * Converts JSON values into the types of the members they are meant for. FillObject looks up each
 * key in the FieldMap of its owner and passes the value to ReadValue, which picks a reader by
 * type; parts and lists lead back into ReadValue, so nesting needs no code of its own. Readers
 * return Unreadable for a value that does not fit, and ReadValue turns that into a complaint with
 * its place. One bad value therefore costs a single member or list item, not the object.
 */
using System.Collections;
using System.Text.Json;

namespace Engine;

internal sealed partial class ObjectReader
{
    // Stands for a value that cannot be read: the member keeps what it has.
    private static readonly object Unreadable = new();

    /// <summary>Sets the stored members that the file names; all others keep their defaults.</summary>
    private void FillObject(object owner, JsonElement values, Place place)
    {
        var map = FieldMap.Of(owner.GetType());
        foreach (var part in Members(values, place))
        {
            // The key names the class and was used to choose it, so it is no member to set.
            if (part.Name == "type")
                continue;

            if (map.Find(part.Name) is not { } field)
            {
                Complain(place, $"unknown key \"{part.Name}\" in {owner.GetType().Name}");
                continue;
            }

            // The current value goes along so that a nested part can change it instead of starting
            // afresh.
            var value = ReadValue(part.Value, field.Type, field.Get(owner), place.At(part.Name));
            // ReadValue has already complained. A null is different: it is set, and so clears the
            // member.
            if (value == Unreadable)
                continue;

            // A setter that throws costs only its own member; the loop goes on with the next.
            try
            {
                field.Set(owner, value);
            }
            catch (Exception e)
            {
                Complain(place, $"\"{part.Name}\" cannot be set: {e.Message}");
            }
        }
    }

    /// <summary>
    /// Neither Unreadable nor null matches T, so both leave the current value: a null for a "name"
    /// keeps the old name.
    /// </summary>
    private T Read<T>(JsonElement value, T current, Place place) =>
        ReadValue(value, typeof(T), current, place) is T read ? read : current;

    private object? ReadValue(JsonElement value, Type type, object? current, Place place)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (value.ValueKind == JsonValueKind.Null && !type.IsValueType)
            return null;

        // The last arm takes whatever type is left and fills it member by member, so a type with
        // its own notation, such as a Vector3 as [x, y, z], must be caught above it. Engine
        // objects are caught too: they are only referred to by text, never built in place.
        var read = type switch
        {
            _ when type == typeof(string) => value.ValueKind == JsonValueKind.String ? value.GetString() : Unreadable,
            _ when type == typeof(bool) => value.ValueKind is JsonValueKind.True or JsonValueKind.False ? value.GetBoolean() : Unreadable,
            _ when type.IsEnum => ReadEnum(value, type),
            _ when type.IsPrimitive => ReadNumber(value, type),
            _ when type == typeof(Vector2) => ReadFloats(value, 2) is [var x, var y] ? new Vector2(x, y) : Unreadable,
            _ when type == typeof(Vector3) => ReadFloats(value, 3) is [var x, var y, var z] ? new Vector3(x, y, z) : Unreadable,
            _ when type == typeof(Vector4) => ReadFloats(value, 4) is [var x, var y, var z, var w] ? new Vector4(x, y, z, w) : Unreadable,
            _ when type == typeof(Quaternion) => ReadFloats(value, 3) is [var x, var y, var z] ? SameMath.Turn(new(x, y, z)) : Unreadable,
            _ when type == typeof(Rect) => ReadFloats(value, 4) is [var x, var y, var w, var h] ? new Rect(x, y, w, h) : Unreadable,
            _ when type == typeof(Color) => ReadColor(value),
            _ when type == typeof(Curve) => ReadCurve(value),
            _ when type.IsArray => ReadList(value, type.GetElementType()!, place),
            _ when type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) =>
                ReadList(value, type.GetGenericArguments()[0], place, type),
            _ when type.IsAssignableTo(typeof(EngineObject)) =>
                value.ValueKind == JsonValueKind.String ? ReadReference(value.GetString()!, type, place) : Unreadable,
            _ => ReadPart(value, type, current, place),
        };

        if (read == Unreadable)
            Complain(place, $"{Shorten(value)} is no {type.Name}");

        return read;
    }

    // A struct or plain class: members that the file leaves out keep their values.
    private object ReadPart(JsonElement value, Type type, object? current, Place place)
    {
        if (value.ValueKind != JsonValueKind.Object)
            return Unreadable;

        // A class is changed in place. A struct arrives as a boxed copy, so the change counts only
        // once the caller stores the returned box. List items pass no current value and start from
        // a new instance.
        var part = current ?? Activator.CreateInstance(type)!;
        FillObject(part, value, place);
        return part;
    }

    /// <summary>
    /// Builds a new list each time; items the member held before are replaced, not merged.
    /// </summary>
    private object ReadList(JsonElement value, Type itemType, Place place, Type? listType = null)
    {
        if (value.ValueKind != JsonValueKind.Array)
            return Unreadable;

        var items = Array.CreateInstance(itemType, value.GetArrayLength());
        var index = 0;
        foreach (var item in value.EnumerateArray())
        {
            var read = ReadValue(item, itemType, null, place.At(index));
            // An unreadable item leaves the default in its slot, so the others keep their index:
            // [1, "x", 3] as int[] becomes [1, 0, 3].
            if (read != Unreadable)
                items.SetValue(read, index);

            index++;
        }

        if (listType is null)
            return items;

        var list = (IList)Activator.CreateInstance(listType)!;
        foreach (var item in items)
            list.Add(item);

        return list;
    }

    private static object ReadEnum(JsonElement value, Type type)
    {
        // TryParse would also take digits in quotes, so "3" is refused by its first character.
        // That check must come second: an empty text fails TryParse and never reaches the index.
        // Names must match in upper and lower case.
        if (value.ValueKind == JsonValueKind.String)
            return Enum.TryParse(type, value.GetString(), out var named) && !char.IsAsciiDigit(value.GetString()![0]) ? named : Unreadable;

        // No member needs to have this number, so combined flags can be written as their sum.
        return value.ValueKind == JsonValueKind.Number && value.TryGetInt32(out var number) ? Enum.ToObject(type, number) : Unreadable;
    }

    private static object ReadNumber(JsonElement value, Type type)
    {
        // A layer mask is a list of names.
        if (type == typeof(int) && value.ValueKind == JsonValueKind.Array)
            return ReadMask(value);

        if (value.ValueKind != JsonValueKind.Number)
            return Unreadable;

        // The TryGet methods refuse what the type cannot hold, such as 300 for a byte or 1.5 for
        // an int. Too large a number for a float can come out as infinity instead, hence the check
        // for finite values.
        return Type.GetTypeCode(type) switch
        {
            TypeCode.Single => value.TryGetSingle(out var number) && float.IsFinite(number) ? number : Unreadable,
            TypeCode.Double => value.TryGetDouble(out var number) && double.IsFinite(number) ? number : Unreadable,
            TypeCode.Int32 => value.TryGetInt32(out var number) ? number : Unreadable,
            TypeCode.UInt32 => value.TryGetUInt32(out var number) ? number : Unreadable,
            TypeCode.Int64 => value.TryGetInt64(out var number) ? number : Unreadable,
            TypeCode.UInt64 => value.TryGetUInt64(out var number) ? number : Unreadable,
            TypeCode.Int16 => value.TryGetInt16(out var number) ? number : Unreadable,
            TypeCode.UInt16 => value.TryGetUInt16(out var number) ? number : Unreadable,
            TypeCode.Byte => value.TryGetByte(out var number) ? number : Unreadable,
            TypeCode.SByte => value.TryGetSByte(out var number) ? number : Unreadable,
            _ => Unreadable,
        };
    }

    /// <summary>
    /// Sets one bit for each named layer: layers 0 and 3 give 1 | 8 = 9, and an empty list gives 0.
    /// A single unknown name makes the whole mask unreadable, so the member keeps its old mask
    /// instead of getting half of the new one.
    /// </summary>
    private static object ReadMask(JsonElement names)
    {
        var mask = 0;
        foreach (var name in names.EnumerateArray())
        {
            var layer = name.ValueKind == JsonValueKind.String ? Layers.Number(name.GetString()!) : -1;
            if (layer < 0)
                return Unreadable;

            mask |= 1 << layer;
        }

        return mask;
    }

    /// <summary>
    /// Complains by itself, since BuildNode assigns the result directly; a bad name gives layer 0,
    /// not the layer the node had.
    /// </summary>
    private int ReadLayer(JsonElement value, Place place)
    {
        var layer = value.ValueKind == JsonValueKind.String ? Layers.Number(value.GetString()!) : -1;
        if (layer >= 0)
            return layer;

        Complain(place, $"{Shorten(value)} is no layer");
        return 0;
    }

    /// <summary>
    /// Gives exactly the wanted count or null, which fails the list patterns of the callers.
    /// </summary>
    private static float[]? ReadFloats(JsonElement value, int count)
    {
        if (value.ValueKind != JsonValueKind.Array || value.GetArrayLength() != count)
            return null;

        var floats = new float[count];
        for (var i = 0; i < count; i++)
        {
            // The kind is checked first because TryGetSingle throws on anything but a number.
            if (value[i].ValueKind != JsonValueKind.Number || !value[i].TryGetSingle(out floats[i]) || !float.IsFinite(floats[i]))
                return null;
        }

        return floats;
    }

    // "#rrggbb", "#rrggbbaa" or four floats.
    private static object ReadColor(JsonElement value)
    {
        if (value.ValueKind == JsonValueKind.String)
            return HexColor.TryParse(value.GetString(), out var color) ? color : Unreadable;

        return ReadFloats(value, 4) is [var r, var g, var b, var a] ? new Color(r, g, b, a) : Unreadable;
    }

    // Keys of time and value, and where wanted the slopes on both sides.
    private static object ReadCurve(JsonElement value)
    {
        if (value.ValueKind != JsonValueKind.Array)
            return Unreadable;

        var keys = new CurveKey[value.GetArrayLength()];
        for (var i = 0; i < keys.Length; i++)
        {
            // The length of a key decides its form: [0, 1] is time and value, [0, 1, 0, 2] adds
            // both slopes. Any other length refuses the whole curve, as a dropped key would change
            // its shape.
            if (ReadFloats(value[i], 2) is [var time, var at])
                keys[i] = new CurveKey(time, at);
            else if (ReadFloats(value[i], 4) is [var t, var v, var slopeIn, var slopeOut])
                keys[i] = new CurveKey(t, v, slopeIn, slopeOut);
            else
                return Unreadable;
        }

        return new Curve(keys);
    }

    private JsonElement.ObjectEnumerator Members(JsonElement value, Place place)
    {
        if (value.ValueKind == JsonValueKind.Object)
            return value.EnumerateObject();

        Complain(place, $"{Shorten(value)} is no object");
        // An empty enumerator, so the caller's loop simply does not run.
        return default;
    }

    /// <summary>The objects of a list, each with its place.</summary>
    private IEnumerable<(JsonElement Values, Place Place)> Objects(JsonElement value, Place place)
    {
        // As an iterator this runs only while the caller loops, so complaints come in the order of
        // reading.
        if (value.ValueKind != JsonValueKind.Array)
        {
            Complain(place, $"{Shorten(value)} is no list");
            yield break;
        }

        var index = 0;
        foreach (var item in value.EnumerateArray())
        {
            var at = place.At(index++);
            if (item.ValueKind == JsonValueKind.Object)
                yield return (item, at);
            else
                Complain(at, $"{Shorten(item)} is no object");
        }
    }

    /// <summary>
    /// Keeps a message short when the faulty value is a whole subtree: the first 40 characters of
    /// its JSON, then "...".
    /// </summary>
    private static string Shorten(JsonElement value)
    {
        var text = value.GetRawText();
        return text.Length <= 40 ? text : $"{text.AsSpan(0, 40)}...";
    }
}
