/*
 * Builds the metatables through which Lua reaches .NET objects and classes, one ScriptMembers for
 * each type and side. A name that the interpreter does not find in _methods comes to Read, and
 * PropertyOf then looks it up by reflection. Methods, constants and nested types go into _methods,
 * where the interpreter finds them from then on; properties and fields pass through Read each
 * time, since their values can change. Keys that name no member go to the indexer or to
 * ScriptCollections, and Write follows the same order.
 */
using System.Collections;
using System.Reflection;
using Lua;
using Body = System.Func<Lua.LuaFunctionExecutionContext, System.Threading.CancellationToken, System.Threading.Tasks.ValueTask<int>>;

namespace Meridel;

/// <summary>
/// What scripts can do with the objects of a class, or with the class itself. Members are looked up
/// when a script first names them.
/// </summary>
[NoOverrides]
internal sealed class ScriptMembers
{
    /// <summary>
    /// A type can be in both: its objects show instance members, its class static ones, each with a
    /// metatable of its own.
    /// </summary>
    private static readonly Dictionary<Type, ScriptMembers> Objects = [], Classes = [];
    /// <summary>
    /// Lua forms the other comparisons from these: "a &gt; b" is "b &lt; a", and "a ~= b" is the
    /// opposite of "a == b".
    /// </summary>
    private static readonly (string Event, string Method)[] Operators =
    [
        ("__add", "op_Addition"), ("__sub", "op_Subtraction"), ("__mul", "op_Multiply"), ("__div", "op_Division"),
        ("__unm", "op_UnaryNegation"), ("__eq", "op_Equality"), ("__lt", "op_LessThan"), ("__le", "op_LessThanOrEqual"),
    ];

    private readonly Type _type;
    private readonly BindingFlags _flags;
    private readonly LuaTable _methods = new(); // and constants: the interpreter finds them here by itself
    /// <summary>
    /// Null marks a name already looked up that is no property or field, so that reflection is not
    /// asked again.
    /// </summary>
    private readonly Dictionary<string, ScriptProperty?> _properties = [];
    private Body? _readItem, _writeItem; // of a class that has an indexer of its own

    private ScriptMembers(Type type, BindingFlags kind)
    {
        _type = type;
        // Without FlattenHierarchy a class would not show the public static members that it
        // inherits.
        _flags = kind | BindingFlags.Public | BindingFlags.FlattenHierarchy;
        // A miss in _methods leads to Read, so the table fills up as scripts name members.
        _methods.Metatable = new LuaTable { ["__index"] = new LuaFunction("read", Read) };
        Metatable["__index"] = _methods;
        Metatable["__newindex"] = new LuaFunction("write", Write);
        Metatable["__tostring"] = new LuaFunction("tostring", ToText);
        // With this, getmetatable gives scripts false in place of the table.
        Metatable["__metatable"] = false;
        // The target of this value is the Type itself, and Read and Write receive it when a script
        // names a static member.
        Class = new LuaValue((ILuaUserData)new ScriptObject(type, Metatable));
    }

    public LuaTable Metatable { get; } = new();

    /// <summary>The class as a value: its static members, and its constructor when called.</summary>
    public LuaValue Class { get; }

    public static ScriptMembers OfClass(Type type)
    {
        if (!Classes.TryGetValue(type, out var members))
        {
            // Static classes and interfaces count as abstract, too, so they get no "__call".
            Classes[type] = members = new ScriptMembers(type, BindingFlags.Static);
            if (!type.IsAbstract)
                members.Metatable["__call"] = ScriptMethod.Constructor(type);
        }

        return members;
    }

    public static ScriptMembers OfObject(Type type)
    {
        if (!Objects.TryGetValue(type, out var members))
        {
            // Of a class that is not public, scripts see what it inherits.
            var seen = type;
            // This ends at object at the latest, which is visible.
            while (!seen.IsVisible)
                seen = seen.BaseType!;

            // Kept under the real type, not the visible one: two hidden classes with the same base
            // can differ in the collection operators added next.
            Objects[type] = members = new ScriptMembers(seen, BindingFlags.Instance);
            if (!type.IsSubclassOf(typeof(Delegate)))
                ScriptCollections.AddOperators(members.Metatable, type); // what an iterator method gives is of no public class

            members.AddOperators();
        }

        return members;
    }

    private void AddOperators()
    {
        if (_type.IsSubclassOf(typeof(Delegate)))
        {
            ScriptDelegate.AddOperators(Metatable, _type);
            return;
        }

        if (!ScriptTypes.IsOpen(_type))
            return;

        foreach (var (name, method) in Operators)
        {
            // Without FlattenHierarchy this finds only operators that the type itself declares.
            // Its overloads share one function.
            var overloads = _type.GetMember(method, MemberTypes.Method, BindingFlags.Public | BindingFlags.Static);
            if (ScriptMethod.Function(method, overloads) is { } function)
                Metatable[name] = function;
        }

        // Collections are left to ScriptCollections, which also checks the index against the
        // count.
        if (!typeof(ICollection).IsAssignableFrom(_type) && _type.GetProperty("Item", [typeof(int)]) is { } item)
        {
            // A getter that returns by reference is not compiled; number keys then go on to
            // ScriptCollections.
            _readItem = item.GetGetMethod() is { ReturnType.IsByRef: false } read ? ScriptBody.Compile(read) : null;
            _writeItem = item.GetSetMethod() is { } write ? ScriptBody.Compile(write) : null;
        }

        // Replaces an "__eq" set in the loop above. A struct is boxed anew on its way to Lua, so
        // equal values are often different objects and must be compared by content.
        if (_type.IsValueType)
            Metatable["__eq"] = new LuaFunction("equals", static (context, _) =>
                new(context.Return(TargetOf(context, 0).Equals(TargetOf(context, 1)))));
    }

    private static object TargetOf(LuaFunctionExecutionContext context, int argument) =>
        ScriptObject.TargetOf(context.Arguments[argument])!;

    // The interpreter passes the object itself here, although it came by way of the table of methods.
    private ValueTask<int> Read(LuaFunctionExecutionContext context, CancellationToken cancel)
    {
        var target = TargetOf(context, 0);
        var key = context.Arguments[1];
        if (key.TryRead<string>(out var name))
        {
            // PropertyOf has to come before the look into _methods, because it fills that table.
            // On the first "obj.Move" it returns null but stores the function, which the next step
            // returns; later the interpreter finds it without Read.
            if (PropertyOf(name) is { Read: { } read })
                return new(context.Return(read(target)));

            if (_methods.TryGetValue(key, out var method))
                return new(context.Return(method));
        }

        if (key.Type == LuaValueType.Number && _readItem is not null)
            return _readItem(context, cancel);

        // Items come last, so a member wins over a map entry of the same name. An index outside a
        // list gives nil, not this error.
        return ScriptCollections.TryRead(target, key, out var item)
            ? new(context.Return(item))
            : throw new LuaRuntimeException(context.State, $"{_type.Name} has no '{key}' that can be read");
    }

    private ValueTask<int> Write(LuaFunctionExecutionContext context, CancellationToken cancel)
    {
        var target = TargetOf(context, 0);
        var key = context.Arguments[1];
        var value = context.Arguments[2];
        // A name without a property that can be set falls through to the collection: in a map with
        // string keys it becomes an entry, elsewhere it ends in the error.
        if (key.TryRead<string>(out var name) && PropertyOf(name) is { Write: { } write })
            write(target, value);
        else if (key.Type == LuaValueType.Number && _writeItem is not null)
            return _writeItem(context, cancel);
        else if (!ScriptCollections.Write(target, key, value))
            throw new LuaRuntimeException(context.State, $"{_type.Name} has no '{key}' that can be set");

        return new(context.Return());
    }

    private static ValueTask<int> ToText(LuaFunctionExecutionContext context, CancellationToken _) =>
        new(context.Return(TargetOf(context, 0).ToString() ?? ""));

    /// <summary>Whether scripts can read it or call it.</summary>
    public bool Has(string name) => PropertyOf(name) is { Read: not null } || _methods.ContainsKey(name);

    /// <summary>
    /// Null does not mean that the name is unknown: it may be a method, constant or nested type,
    /// which is in _methods after this call.
    /// </summary>
    private ScriptProperty? PropertyOf(string name)
    {
        if (_properties.TryGetValue(name, out var property))
            return property;

        // Delegates show no members here; scripts use them through their operators.
        var found = ScriptTypes.IsOpen(_type) && !_type.IsSubclassOf(typeof(Delegate)) ? _type.GetMember(name, _flags) : [];
        // An extension method is no member of the class, so reflection on the class cannot find
        // it.
        if (found.Length == 0 && _type.IsAssignableTo(typeof(EngineObject)) && name == nameof(EngineObjectExtention.IsNull))
            found = typeof(EngineObjectExtention).GetMember(name); // as compiled code writes it: "node:IsNull()"

        // The first member decides the kind. For methods the whole array goes on, so that
        // overloads share one function. An event fits no case and is stored as null.
        switch (found.Length == 0 ? null : found[0])
        {
            case PropertyInfo or FieldInfo { IsLiteral: false }:
                property = ScriptProperty.Of(found[0]);
                break;
            // A constant belongs to no object, hence the null, and cannot change, so its value can
            // be stored once.
            case FieldInfo constant:
                _methods[name] = ScriptValue.FromObject(constant.GetValue(null));
                break;
            case Type nested:
                _methods[name] = ScriptValue.FromObject(nested);
                break;
            case MethodInfo:
                _methods[name] = ScriptValue.FromObject(ScriptMethod.Function(name, found));
                break;
        }

        return _properties[name] = property;
    }
}
