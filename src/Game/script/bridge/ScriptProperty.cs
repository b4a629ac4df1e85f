/*
 * Makes a reader and a writer for one field or property by emitting a small dynamic method for
 * each. Of decides which of the two exist and passes the one instruction that touches the member
 * to NewReader or NewWriter, which put the owner and the conversion to or from Lua around it. The
 * finished delegates are kept in Read and Write.
 */
using System.Reflection;
using System.Reflection.Emit;
using Lua;

namespace Meridel;

/// <summary>
/// For a static member the target is not read, so it may be anything, even null.
/// </summary>
internal delegate LuaValue ScriptReader(object target);
internal delegate void ScriptWriter(object target, LuaValue value);

/// <summary>A property or field under its name. Reading and writing are compiled when first needed.</summary>
[NoOverrides]
internal sealed class ScriptProperty
{
    private ScriptProperty(ScriptReader? read, ScriptWriter? write)
    {
        Read = read;
        Write = write;
    }

    /// <summary>None when it can only be set.</summary>
    public ScriptReader? Read { get; }

    /// <summary>None when it cannot be set.</summary>
    public ScriptWriter? Write { get; }

    /// <summary>None when its value is nothing that a script can hold.</summary>
    public static ScriptProperty? Of(MemberInfo member)
    {
        if (member is FieldInfo field)
        {
            var read = NewReader(
                field, field.FieldType, field.IsStatic, il => il.Emit(field.IsStatic ? OpCodes.Ldsfld : OpCodes.Ldfld, field));
            var write = field.IsInitOnly ? null
                : NewWriter(field, field.FieldType, field.IsStatic, il => il.Emit(field.IsStatic ? OpCodes.Stsfld : OpCodes.Stfld, field));
            return new ScriptProperty(read, write);
        }

        // Anything but a field or a property fails at this cast.
        var property = (PropertyInfo)member;
        var type = property.PropertyType;
        if (property.GetIndexParameters().Length > 0 || type.IsByRefLike || type.IsByRef || type.IsPointer)
            return null;

        // Without an argument these give only public accessors, so a property with a private
        // setter can be read but not written.
        return new ScriptProperty(
            property.GetGetMethod() is { } getter ? NewReader(property, type, getter.IsStatic, il => il.EmitMethod(getter)) : null,
            property.GetSetMethod() is { } setter ? NewWriter(property, type, setter.IsStatic, il => il.EmitMethod(setter)) : null);
    }

    private static ScriptReader NewReader(MemberInfo member, Type type, bool isStatic, Action<ILGenerator> access)
    {
        var method = ScriptIl.NewMethod(member.Name, typeof(LuaValue), typeof(object));
        var il = method.GetILGenerator();
        // The order is that of the evaluation stack: the owner, then the member's value in its
        // place, then the LuaValue that is returned.
        EmitOwner(il, member, isStatic);
        access(il);
        il.EmitToLua(type);
        il.Emit(OpCodes.Ret);
        return method.CreateDelegate<ScriptReader>();
    }

    private static ScriptWriter NewWriter(MemberInfo member, Type type, bool isStatic, Action<ILGenerator> access)
    {
        var method = ScriptIl.NewMethod(member.Name, null, typeof(object), typeof(LuaValue));
        var il = method.GetILGenerator();
        EmitOwner(il, member, isStatic);
        // The conversion gets the address of the second argument. The cast to byte matters: the
        // short form has an operand of one byte, and an int would emit four and spoil the
        // instructions after it.
        il.Emit(OpCodes.Ldarga_S, (byte)1);
        il.EmitFromLua(type, member.Name);
        // The owner already lies below the converted value, as a store or a setter call expects.
        access(il);
        il.Emit(OpCodes.Ret);
        return method.CreateDelegate<ScriptWriter>();
    }

    private static void EmitOwner(ILGenerator il, MemberInfo member, bool isStatic)
    {
        if (isStatic)
            return;

        il.Emit(OpCodes.Ldarg_0);
        il.EmitOwner(member.DeclaringType!);
    }
}
