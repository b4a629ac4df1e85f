using System.Collections;
using Lua;

namespace Meridel;

/// <summary>
/// Arrays, lists and maps in scripts: live, counted from 0. Tables of scripts become copies; one that is given
/// for a list holds afterwards what the method has left in it.
/// </summary>
[NoOverrides]
internal static class ScriptCollections
{
    private static readonly Dictionary<Type, Type[]> Items = [];

    public static void AddOperators(LuaTable metatable, Type type)
    {
        if (typeof(ICollection).IsAssignableFrom(type))
            metatable["__len"] = new LuaFunction(
                "len", static (context, _) => new(context.Return(((ICollection)TargetOf(context)).Count)));
        else if (ScriptTypes.IsOpen(type) && (type.GetProperty("Count") ?? type.GetProperty("Length")) is { } count)
            metatable["__len"] = new LuaFunction(
                "len", (context, _) => new(context.Return(ScriptValue.FromObject(count.GetValue(TargetOf(context))))));

        if (typeof(IEnumerable).IsAssignableFrom(type))
            metatable["__pairs"] = metatable["__ipairs"] = new LuaFunction("pairs", static (context, _) =>
                new(context.Return(Steps(((IEnumerable)TargetOf(context)).GetEnumerator()))));
    }

    /// <summary>Nil for an item that is not there. False when the target has nothing under such a key.</summary>
    public static bool TryRead(object target, LuaValue key, out LuaValue value)
    {
        value = LuaValue.Nil;
        switch (target)
        {
            case IList list when key.Type == LuaValueType.Number:
                if (key.TryRead<int>(out var index) && (uint)index < (uint)list.Count)
                    value = ScriptValue.FromObject(list[index]);

                return true;
            case IDictionary map when ScriptValue.ToObject(key, ItemTypes(target)[0]) is { } known:
                value = ScriptValue.FromObject(map[known]);
                return true;
            default:
                return false;
        }
    }

    /// <summary>False when the target has no such place. Nil takes an entry out of a map.</summary>
    public static bool Write(object target, LuaValue key, LuaValue value)
    {
        switch (target)
        {
            case IList list when key.TryRead<int>(out var index) && (uint)index < (uint)list.Count:
                list[index] = Item(value, ItemTypes(target)[0]);
                return true;
            case IDictionary map when ScriptValue.ToObject(key, ItemTypes(target)[0]) is { } known:
                if (value.Type == LuaValueType.Nil)
                    map.Remove(known);
                else
                    map[known] = Item(value, ItemTypes(target)[1]);

                return true;
            default:
                return false;
        }
    }

    /// <summary>Whether a table can become this type.</summary>
    public static bool CanCopyTo(Type type) => type.IsArray || CopyOf(type) is not null;

    /// <summary>A new array, list or map of the type with what the table holds, from index 1 on; null for other types.</summary>
    public static object? Copy(LuaTable table, Type type)
    {
        if (type.IsArray)
        {
            var length = table.ArrayLength;
            var array = Array.CreateInstance(type.GetElementType()!, length);
            for (var i = 0; i < length; i++)
                array.SetValue(Item(table[i + 1], type.GetElementType()!), i);

            return array;
        }

        if (CopyOf(type) is not { } made)
            return null;

        var types = made.GetGenericArguments();
        var copy = Activator.CreateInstance(made);
        if (copy is IDictionary map)
        {
            foreach (var (key, value) in table)
                map[Item(key, types[0])!] = Item(value, types[1]);
        }
        else
        {
            for (int i = 1, length = table.ArrayLength; i <= length; i++)
                ((IList)copy!).Add(Item(table[i], types[0]));
        }

        return copy;
    }

    // The list or map that fits the type.
    private static Type? CopyOf(Type type)
    {
        var types = type.IsGenericType ? type.GetGenericArguments() : [];
        var made = types.Length switch
        {
            1 => typeof(List<>).MakeGenericType(types),
            2 => typeof(Dictionary<,>).MakeGenericType(types),
            _ => null,
        };
        return type.IsAssignableFrom(made) ? made : null;
    }

    private static object? Item(LuaValue value, Type type) =>
        value.Type == LuaValueType.Nil ? null : ScriptValue.ToObject(value, type)
            ?? throw new InvalidCastException($"{ScriptErrors.NameOf(value)} does not fit into a collection of {type.Name}");

    // Of a list the type of its items, of a map those of keys and values.
    private static Type[] ItemTypes(object collection)
    {
        var type = collection.GetType();
        if (!Items.TryGetValue(type, out var types))
        {
            var wanted = collection is IDictionary ? typeof(IDictionary<,>) : typeof(IList<>);
            var shape = Array.Find(type.GetInterfaces(), i => i.IsGenericType && i.GetGenericTypeDefinition() == wanted);
            Items[type] = types = shape?.GetGenericArguments() ?? [typeof(object), typeof(object)];
        }

        return types;
    }

    private static object TargetOf(LuaFunctionExecutionContext context) =>
        ScriptObject.TargetOf(context.Arguments[0])!;

    private static LuaFunction Steps(IEnumerator items)
    {
        var index = 0;
        return new LuaFunction("next", (context, _) => new(
            !items.MoveNext() ? context.Return(LuaValue.Nil)
            : items is IDictionaryEnumerator entry ? context.Return(ScriptValue.FromObject(entry.Key), ScriptValue.FromObject(entry.Value))
            : context.Return(index++, ScriptValue.FromObject(items.Current))));
    }
}
