/*
 * Emits the IL that carries values between .NET and Lua in bodies built at run time. The type is
 * known while emitting, so EmitToLua and EmitFromLua pick the conversion then, and the finished
 * body holds only the steps for that type. EmitToLua works on a value on top of the evaluation
 * stack, EmitFromLua on the address of a LuaValue. The private helpers and Convert run later,
 * called from those bodies, and throw an error with the taker's name when a value does not fit.
 */
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using Lua;

namespace Meridel;

/// <summary>
/// Writes the conversions of <see cref="ScriptValue"/> into bodies that are compiled while the game
/// runs. They call no generic code, which would have to be compiled once more for every type.
/// </summary>
[NoOverrides]
internal static class ScriptIl
{
    /// <summary>
    /// Without skipVisibility the bodies could not call private helpers such as Truth and Number.
    /// </summary>
    public static DynamicMethod NewMethod(string name, Type? result, params Type[] parameters) =>
        new(name, result, parameters, typeof(ScriptIl).Module, skipVisibility: true);

    /// <summary>Replaces the value on top by its value in Lua.</summary>
    public static void EmitToLua(this ILGenerator il, Type type)
    {
        if (type == typeof(LuaValue))
            return;

        var code = ScriptValue.CodeOf(type);
        if (code == TypeCode.Boolean)
        {
            il.Emit(OpCodes.Newobj, typeof(LuaValue).GetConstructor([typeof(bool)])!);
        }
        else if (ScriptValue.IsNumber(code))
        {
            // Conv_R8 alone reads the bits as signed: the uint 4294967295 would arrive in Lua as
            // -1. Smaller unsigned types are widened with zeros and need no such step.
            if (code is TypeCode.UInt32 or TypeCode.UInt64)
                il.Emit(OpCodes.Conv_R_Un);

            il.Emit(OpCodes.Conv_R8);
            il.Emit(OpCodes.Newobj, typeof(LuaValue).GetConstructor([typeof(double)])!);
        }
        else
        {
            if (type.IsValueType)
                il.Emit(OpCodes.Box, type);

            il.EmitHelper(typeof(ScriptValue), nameof(ScriptValue.FromObject));
        }
    }

    /// <summary>
    /// Replaces the address of a Lua value by the value as the type. When it does not fit, the error
    /// names who takes it.
    /// </summary>
    public static void EmitFromLua(this ILGenerator il, Type type, string taker)
    {
        var code = ScriptValue.CodeOf(type);
        if (type == typeof(LuaValue))
        {
            il.Emit(OpCodes.Ldobj, type);
        }
        else if (code == TypeCode.Boolean)
        {
            // Truth refuses nothing, so it needs no taker.
            il.EmitHelper(typeof(ScriptIl), nameof(Truth));
        }
        else if (type == typeof(string))
        {
            il.Emit(OpCodes.Ldstr, taker);
            il.EmitHelper(typeof(ScriptIl), nameof(Text));
        }
        else if (ScriptValue.IsNumber(code))
        {
            il.Emit(OpCodes.Ldc_I4, (int)code);
            il.Emit(OpCodes.Ldstr, taker);
            il.EmitHelper(typeof(ScriptIl), nameof(Number));
            // Number returns a double whatever the code, so the value still has to become the type
            // that the body expects.
            il.Emit(ConversionTo(code));
        }
        else
        {
            // Mostly it is an object of the class itself.
            var value = il.DeclareLocal(typeof(LuaValue).MakeByRefType());
            var fits = il.DefineLabel();
            // The address is needed twice, for TargetOf and perhaps for Convert, so it moves into
            // a local.
            il.Emit(OpCodes.Stloc, value);
            il.Emit(OpCodes.Ldloc, value);
            il.EmitHelper(typeof(ScriptObject), nameof(ScriptObject.TargetOf));
            il.Emit(OpCodes.Isinst, type);
            il.Emit(OpCodes.Dup);
            il.Emit(OpCodes.Brtrue, fits);
            // Takes off the null that Isinst left, so that both ways reach the label with exactly
            // one object on the stack.
            il.Emit(OpCodes.Pop);
            il.Emit(OpCodes.Ldloc, value);
            il.Emit(OpCodes.Ldtoken, type);
            il.Emit(OpCodes.Ldstr, taker);
            il.EmitHelper(typeof(ScriptIl), nameof(Convert));
            il.MarkLabel(fits);
            // Unboxes a value type and casts a class. Null gets here only for classes and nullable
            // types, and both accept it.
            il.Emit(OpCodes.Unbox_Any, type);
        }
    }

    /// <summary>
    /// Searches by name alone, so a helper with overloads would make the lookup ambiguous.
    /// </summary>
    public static void EmitHelper(this ILGenerator il, Type owner, string name) =>
        il.Emit(
            OpCodes.Call,
            owner.GetMethod(name, BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance)!);

    /// <summary>
    /// Callvirt lets an override answer; exact calls this very method instead. Methods of a struct
    /// are called on its address, where a plain Call is needed.
    /// </summary>
    public static void EmitMethod(this ILGenerator il, MethodInfo method, bool exact = false) =>
        il.Emit(method.IsVirtual && !exact && !method.DeclaringType!.IsValueType ? OpCodes.Callvirt : OpCodes.Call, method);

    /// <summary>Makes the object on top the one that a member belongs to. A struct is reached inside its box.</summary>
    public static void EmitOwner(this ILGenerator il, Type type) =>
        il.Emit(type.IsValueType ? OpCodes.Unbox : OpCodes.Castclass, type);

    /// <summary>
    /// These conversions check no range, so a number that does not fit must be refused by Number
    /// before.
    /// </summary>
    private static OpCode ConversionTo(TypeCode code) => code switch
    {
        TypeCode.SByte => OpCodes.Conv_I1,
        TypeCode.Int16 => OpCodes.Conv_I2,
        TypeCode.Int32 => OpCodes.Conv_I4,
        TypeCode.Int64 => OpCodes.Conv_I8,
        TypeCode.Byte => OpCodes.Conv_U1,
        TypeCode.UInt16 or TypeCode.Char => OpCodes.Conv_U2,
        TypeCode.UInt32 => OpCodes.Conv_U4,
        TypeCode.UInt64 => OpCodes.Conv_U8,
        TypeCode.Single => OpCodes.Conv_R4,
        _ => OpCodes.Conv_R8,
    };

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static bool Truth(in LuaValue value) => value.ToBoolean();

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static string? Text(in LuaValue value, string taker) =>
        value.Type == LuaValueType.String ? value.Read<string>() : (string?)Convert(value, typeof(string).TypeHandle, taker);

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static double Number(in LuaValue value, TypeCode code, string taker)
    {
        if (value.Type == LuaValueType.Number)
        {
            // Nearly always it fits as it is.
            var plain = ScriptValue.NumberIn(value);
            // For Int32, 3 passes here. 3.5 and 3000000000 differ from their cast to int and go on
            // to TryToNumber, as do numbers for other types.
            if (code == TypeCode.Double || code == TypeCode.Int32 && plain == (int)plain)
                return plain;
        }

        return ScriptValue.TryToNumber(value, code, out var number) ? number : throw Refusal(value, code.ToString(), taker);
    }

    /// <summary>Null only for nil.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static object? Convert(in LuaValue value, RuntimeTypeHandle handle, string taker)
    {
        var type = Type.GetTypeFromHandle(handle)!;
        // When ToObject finds nothing, nil becomes null for a class or a nullable type: DateTime?
        // takes it, DateTime refuses it.
        return ScriptValue.ToObject(value, type) is { } found ? found
            : value.Type == LuaValueType.Nil && (!type.IsValueType || Nullable.GetUnderlyingType(type) is not null) ? null
            : throw Refusal(value, type.Name, taker);
    }

    /// <summary>
    /// Gives a text such as "'Move' takes Int32, not string"; for a game object its class name
    /// stands at the end.
    /// </summary>
    private static InvalidCastException Refusal(LuaValue value, string type, string taker) =>
        new($"'{taker}' takes {type}, not {ScriptErrors.NameOf(value)}");
}
