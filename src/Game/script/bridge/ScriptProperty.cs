using System.Reflection;
using System.Reflection.Emit;
using Lua;

namespace Meridel;

internal delegate LuaValue ScriptReader(object target);
internal delegate void ScriptWriter(object target, LuaValue value);

/// <summary>A property or field under its name. Reading and writing are compiled when first needed.</summary>
[NoOverrides]
internal sealed class ScriptProperty
{
    private static readonly MethodInfo From = typeof(ScriptValue).GetMethod(nameof(ScriptValue.From))!;
    private static readonly MethodInfo To = typeof(ScriptProperty).GetMethod(nameof(ValueFor), BindingFlags.NonPublic | BindingFlags.Static)!;

    private ScriptProperty(ScriptReader read, ScriptWriter? write)
    {
        Read = read;
        Write = write;
    }

    public ScriptReader Read { get; }

    /// <summary>None when it cannot be set.</summary>
    public ScriptWriter? Write { get; }

    /// <summary>None when its value is nothing that a script can hold.</summary>
    public static ScriptProperty? Of(MemberInfo member)
    {
        if (member is FieldInfo field)
        {
            var read = NewReader(field, field.FieldType, field.IsStatic, il => il.Emit(field.IsStatic ? OpCodes.Ldsfld : OpCodes.Ldfld, field));
            var write = field.IsInitOnly ? null
                : NewWriter(field, field.FieldType, field.IsStatic, il => il.Emit(field.IsStatic ? OpCodes.Stsfld : OpCodes.Stfld, field));
            return new ScriptProperty(read, write);
        }

        var property = (PropertyInfo)member;
        if (property.GetMethod is not { IsPublic: true } getter || getter.GetParameters().Length > 0 || property.PropertyType is { IsByRefLike: true } or { IsByRef: true } or { IsPointer: true })
            return null;

        return new ScriptProperty(
            NewReader(property, property.PropertyType, getter.IsStatic, il => ScriptMethod.EmitCall(il, getter)),
            property.SetMethod is not { IsPublic: true } setter ? null
                : NewWriter(property, property.PropertyType, setter.IsStatic, il => ScriptMethod.EmitCall(il, setter)));
    }

    private static ScriptReader NewReader(MemberInfo member, Type type, bool isStatic, Action<ILGenerator> access)
    {
        var method = new DynamicMethod(member.Name, typeof(LuaValue), [typeof(object)], typeof(ScriptProperty).Module, skipVisibility: true);
        var il = method.GetILGenerator();
        if (!isStatic)
            EmitTarget(il, member.DeclaringType!);

        access(il);
        il.Emit(OpCodes.Call, From.MakeGenericMethod(type));
        il.Emit(OpCodes.Ret);
        return method.CreateDelegate<ScriptReader>();
    }

    private static ScriptWriter NewWriter(MemberInfo member, Type type, bool isStatic, Action<ILGenerator> access)
    {
        var method = new DynamicMethod(member.Name, null, [typeof(object), typeof(LuaValue)], typeof(ScriptProperty).Module, skipVisibility: true);
        var il = method.GetILGenerator();
        if (!isStatic)
            EmitTarget(il, member.DeclaringType!);

        il.Emit(OpCodes.Ldarg_1);
        il.Emit(OpCodes.Ldstr, member.Name);
        il.Emit(OpCodes.Call, To.MakeGenericMethod(type));
        access(il);
        il.Emit(OpCodes.Ret);
        return method.CreateDelegate<ScriptWriter>();
    }

    // A struct is reached inside its box, so that the script's copy changes.
    private static void EmitTarget(ILGenerator il, Type type)
    {
        il.Emit(OpCodes.Ldarg_0);
        il.Emit(type.IsValueType ? OpCodes.Unbox : OpCodes.Castclass, type);
    }

    private static T ValueFor<T>(LuaValue value, string name) => ScriptValue.TryTo<T>(value, out var result)
        ? result
        : throw new InvalidCastException($"'{name}' takes {typeof(T).Name}, not {ScriptErrors.NameOf(value)}");
}
