using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;
using Lua;

namespace Meridel;

/// <summary>
/// Turns values of C# into values of Lua and back. Numbers pass without garbage; objects keep their
/// identity; structs are copied.
/// </summary>
[NoOverrides]
internal static class ScriptValue
{
    // Known to the compiler for each value type, so that only one branch of the switches below is left.
    private static class Kind<T>
    {
        public static readonly TypeCode Code = typeof(T).IsValueType ? Type.GetTypeCode(typeof(T)) : TypeCode.Object;
    }

    private static readonly Dictionary<Type, Func<LuaValue, object?>> Boxed = [];

    public static LuaValue From<T>(T value)
    {
        switch (Kind<T>.Code)
        {
            case TypeCode.Boolean: return Unsafe.As<T, bool>(ref value);
            case TypeCode.Double: return Unsafe.As<T, double>(ref value);
            case TypeCode.Single: return Unsafe.As<T, float>(ref value);
            case TypeCode.Int32: return Unsafe.As<T, int>(ref value);
            case TypeCode.UInt32: return Unsafe.As<T, uint>(ref value);
            case TypeCode.Int64: return Unsafe.As<T, long>(ref value);
            case TypeCode.UInt64: return Unsafe.As<T, ulong>(ref value);
            case TypeCode.Int16: return Unsafe.As<T, short>(ref value);
            case TypeCode.UInt16: return Unsafe.As<T, ushort>(ref value);
            case TypeCode.Char: return Unsafe.As<T, char>(ref value);
            case TypeCode.Byte: return Unsafe.As<T, byte>(ref value);
            case TypeCode.SByte: return Unsafe.As<T, sbyte>(ref value);
        }

        return typeof(T) == typeof(LuaValue) ? Unsafe.As<T, LuaValue>(ref value) : FromObject(value);
    }

    public static LuaValue FromObject(object? value) => value switch
    {
        null => LuaValue.Nil,
        string text => text,
        LuaTable table => table,
        LuaFunction function => function,
        LuaState thread => thread,
        ValueType => FromBox(value),
        Type type => ScriptTypes.IsOpen(type) ? ScriptMembers.OfClass(type).Class : ScriptObject.Wrap(value),
        _ => ScriptObject.Wrap(value),
    };

    private static LuaValue FromBox(object value) => Type.GetTypeCode(value.GetType()) switch
    {
        TypeCode.Boolean => (bool)value,
        TypeCode.Char => (char)value,
        TypeCode.Object or TypeCode.Decimal or TypeCode.DateTime =>
            value is LuaValue already ? already : ScriptObject.Copy(value),
        _ => Convert.ToDouble(value, CultureInfo.InvariantCulture),
    };

    /// <summary>False when the value does not fit the type. Fractions are cut off for whole numbers.</summary>
    public static bool TryTo<T>(LuaValue value, out T result)
    {
        if (typeof(T) == typeof(LuaValue))
        {
            result = Unsafe.As<LuaValue, T>(ref value);
            return true;
        }

        if (Kind<T>.Code == TypeCode.Boolean)
        {
            var truth = value.ToBoolean();
            result = Unsafe.As<bool, T>(ref truth);
            return true;
        }

        if (Kind<T>.Code is >= TypeCode.Char and <= TypeCode.Double)
            return TryToNumber(value, out result);

        if (value.Type == LuaValueType.UserData && value.TryRead<ILuaUserData>(out var data)
            && data is ScriptObject { Target: T target })
        {
            result = target;
            return true;
        }

        // What is left needs a type that can be null.
        if (value.Type == LuaValueType.Nil || default(T) is not null)
        {
            result = default!;
            return default(T) is null;
        }

        if (ToObject(value, typeof(T)) is T other)
        {
            result = other;
            return true;
        }

        result = default!;
        return false;
    }

    private static bool TryToNumber<T>(LuaValue value, out T result)
    {
        if (!value.TryRead<double>(out var number))
        {
            result = default!;
            return false;
        }

        // Out of range, the casts stop at the last number that fits.
        var whole = Math.Truncate(number);
        switch (Kind<T>.Code)
        {
            case TypeCode.Double: result = Unsafe.As<double, T>(ref number); return true;
            case TypeCode.Single: { var n = (float)number; result = Unsafe.As<float, T>(ref n); return true; }
            case TypeCode.Int32: { var n = (int)whole; result = Unsafe.As<int, T>(ref n); return n == whole; }
            case TypeCode.UInt32: { var n = (uint)whole; result = Unsafe.As<uint, T>(ref n); return n == whole; }
            case TypeCode.Int64: { var n = (long)whole; result = Unsafe.As<long, T>(ref n); return n == whole; }
            case TypeCode.UInt64: { var n = (ulong)whole; result = Unsafe.As<ulong, T>(ref n); return n == whole; }
            case TypeCode.Int16: { var n = (short)(int)whole; result = Unsafe.As<short, T>(ref n); return n == whole; }
            case TypeCode.UInt16: { var n = (ushort)(int)whole; result = Unsafe.As<ushort, T>(ref n); return n == whole; }
            case TypeCode.Char: { var n = (char)(int)whole; result = Unsafe.As<char, T>(ref n); return n == whole; }
            case TypeCode.Byte: { var n = (byte)(int)whole; result = Unsafe.As<byte, T>(ref n); return n == whole; }
            default: { var n = (sbyte)(int)whole; result = Unsafe.As<sbyte, T>(ref n); return n == whole; }
        }
    }

    /// <summary>The value as an object of the type, or null when it does not fit.</summary>
    public static object? ToObject(LuaValue value, Type type)
    {
        if (type.IsValueType)
            return ToBox(value, Nullable.GetUnderlyingType(type) ?? type);

        switch (value.Type)
        {
            case LuaValueType.String:
                return type.IsAssignableFrom(typeof(string)) ? value.Read<string>() : null;
            case LuaValueType.Number:
                return type == typeof(string) ? TextOf(value.Read<double>()) : type == typeof(object) ? value.Read<double>() : null;
            case LuaValueType.Boolean:
                return type == typeof(object) ? value.ToBoolean() : null;
            case LuaValueType.Table:
                var table = value.Read<LuaTable>();
                return type.IsAssignableFrom(typeof(LuaTable)) ? table : ScriptCollections.Copy(table, type);
            case LuaValueType.Function:
                var function = value.Read<LuaFunction>();
                return type.IsInstanceOfType(function) ? function
                    : type.IsSubclassOf(typeof(Delegate)) ? ScriptDelegate.Get(function, type)
                    : type == typeof(IEnumerator) ? new ScriptRoutine(function)
                    : null;
            case LuaValueType.Thread:
                var thread = value.Read<LuaState>();
                return type.IsInstanceOfType(thread) ? thread : type == typeof(IEnumerator) ? new ScriptRoutine(thread) : null;
            case LuaValueType.UserData:
                return value.Read<ILuaUserData>() is ScriptObject data && type.IsInstanceOfType(data.Target) ? data.Target : null;
            default:
                return null;
        }
    }

    // Ids and amounts are written out, however large they are.
    private static string TextOf(double number) => Math.Abs(number) < 1e18 && number == Math.Truncate(number)
        ? ((long)number).ToString(CultureInfo.InvariantCulture)
        : number.ToString(CultureInfo.InvariantCulture);

    private static object? ToBox(LuaValue value, Type type)
    {
        if (!Boxed.TryGetValue(type, out var convert))
        {
            var method = typeof(ScriptValue).GetMethod(nameof(Box), BindingFlags.NonPublic | BindingFlags.Static)!;
            Boxed[type] = convert = method.MakeGenericMethod(type).CreateDelegate<Func<LuaValue, object?>>();
        }

        return convert(value);
    }

    private static object? Box<T>(LuaValue value) => TryTo<T>(value, out var result) ? result : null;
}
