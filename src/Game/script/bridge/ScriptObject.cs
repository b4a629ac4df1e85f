using System.Runtime.CompilerServices;
using Lua;

namespace Meridel;

/// <summary>An object of the game as scripts hold it. What it can do there is the matter of <see cref="ScriptMembers"/>.</summary>
[NoOverrides]
internal sealed class ScriptObject : ILuaUserData
{
    // One for each object: scripts compare objects and use them as table keys. It lives as long as its object.
    private static readonly ConditionalWeakTable<object, ScriptObject> Wrappers = [];
    private static readonly ConditionalWeakTable<object, ScriptObject>.CreateValueCallback Create = static o => new(o);

    private readonly LuaTable _metatable;

    private ScriptObject(object target) : this(target, ScriptMembers.OfObject(target.GetType()).Metatable) { }

    public ScriptObject(object target, LuaTable metatable)
    {
        Target = target;
        _metatable = metatable;
    }

    public object Target { get; }

    /// <summary>Scripts cannot change it: they have no function that would.</summary>
    LuaTable? ILuaUserData.Metatable { get => _metatable; set { } }

    /// <summary>The object behind a value of Lua, or null.</summary>
    public static object? TargetOf(in LuaValue value) =>
        value.Type == LuaValueType.UserData && ReferenceOf(ref Unsafe.AsRef(in value)) is ScriptObject wrapped ? wrapped.Target : null;

    // The interpreter's own way to it would take a third of a whole call.
    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "referenceValue")]
    private static extern ref object? ReferenceOf(ref LuaValue value);

    public static LuaValue Wrap(object target) => new((ILuaUserData)Wrappers.GetValue(target, Create));

    /// <summary>A boxed struct. The script gets it for itself.</summary>
    public static LuaValue Copy(object box) => new((ILuaUserData)new ScriptObject(box));
}
