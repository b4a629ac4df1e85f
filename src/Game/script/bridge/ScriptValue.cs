/*
 * Carries values across the border between C# and Lua in both directions. From<T> and TryTo<T>
 * serve code that knows the type: they choose by type code and reinterpret numbers in place,
 * without boxing. What they do not settle goes on to FromObject and ToObject, which work on
 * objects and use FromBox and ToBox for structs. Both ways back share TryToNumber, so fractions
 * and ranges are treated alike.
 */
using System.Collections;
using System.Globalization;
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
        public static readonly TypeCode Code = CodeOf(typeof(T));
    }

    /// <summary>Of an enum, that of its numbers.</summary>
    public static TypeCode CodeOf(Type type) => type.IsValueType ? Type.GetTypeCode(type) : TypeCode.Object;

    /// <summary>
    /// Relies on the order of TypeCode: Char (4) to Double (14) lie together, with Boolean (3) and
    /// Decimal (15) outside. So a decimal is handled as an object, not as a number.
    /// </summary>
    public static bool IsNumber(TypeCode code) => code is >= TypeCode.Char and <= TypeCode.Double;

    /// <summary>Of a value that is one. The interpreter's own way to it takes several times as long.</summary>
    public static double NumberIn(in LuaValue value) => NumberOf(ref Unsafe.AsRef(in value));

    /// <summary>
    /// Bound by name to a field of the Lua library, so it fails at run time if that field is called
    /// something else. It does not look at the type: callers must know that the value is a number.
    /// </summary>
    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "value")]
    private static extern ref double NumberOf(ref LuaValue value);

    public static LuaValue From<T>(T value)
    {
        // An enum has the code of its underlying type and arrives as a number, a char as its code:
        // 'A' becomes 65. Lua numbers are doubles, so a long beyond 2^53 is rounded:
        // 9007199254740993 arrives as 9007199254740992.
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

        // An int? comes here too, as its code is Object. Boxing makes an empty one null, hence
        // nil, and any other a plain int, hence a number.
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
            // This cannot fail: by the rule of Lua, nil and false are false and all else is true,
            // even 0.
            var truth = value.ToBoolean();
            result = Unsafe.As<bool, T>(ref truth);
            return true;
        }

        if (IsNumber(Kind<T>.Code))
        {
            var fits = TryToNumber(value, Kind<T>.Code, out var number);
            result = fits ? Cast<T>(number) : default!;
            return fits;
        }

        // Comes first among the rest, since most other types are met as wrapped objects and need
        // no further conversion.
        if (ScriptObject.TargetOf(value) is T target)
        {
            result = target;
            return true;
        }

        // What is left needs a type that can be null.
        if (value.Type == LuaValueType.Nil || default(T) is not null)
        {
            // For nil the answer depends on T: a string or an int? becomes null and succeeds, a
            // Vector3 gets its default and fails. Any other value ends here only when T is a
            // struct, and fails.
            result = default!;
            return default(T) is null;
        }

        // ToObject answers null for what does not fit, and null is no T. Nil had to be dealt with
        // above, because here it would look like a failure.
        if (ToObject(value, typeof(T)) is T other)
        {
            result = other;
            return true;
        }

        result = default!;
        return false;
    }

    /// <summary>False when the value is no number or out of the type's range.</summary>
    public static bool TryToNumber(LuaValue value, TypeCode code, out double number)
    {
        // Text that reads as a number passes as well, which the scores in ScriptOverloads count
        // on.
        if (!value.TryRead(out number))
            return false;

        if (code is TypeCode.Double or TypeCode.Single)
            return true;

        number = Math.Truncate(number);
        // The upper bounds of long and ulong are exclusive, at 2^63 and 2^64: as a double,
        // long.MaxValue rounds up to 2^63, which a long cannot hold. NaN fails each comparison and
        // so is in no range.
        return IsInRange(number, code);
    }

    /// <summary>Of a whole type.</summary>
    public static bool IsInRange(double number, TypeCode code) => code switch
    {
        TypeCode.Int32 => number is >= int.MinValue and <= int.MaxValue,
        TypeCode.UInt32 => number is >= uint.MinValue and <= uint.MaxValue,
        TypeCode.Int64 => number is >= long.MinValue and < -(double)long.MinValue,
        TypeCode.UInt64 => number is >= ulong.MinValue and < -2 * (double)long.MinValue,
        TypeCode.Int16 => number is >= short.MinValue and <= short.MaxValue,
        TypeCode.UInt16 or TypeCode.Char => number is >= ushort.MinValue and <= ushort.MaxValue,
        TypeCode.Byte => number is >= byte.MinValue and <= byte.MaxValue,
        _ => number is >= sbyte.MinValue and <= sbyte.MaxValue,
    };

    /// <summary>
    /// The number must have passed TryToNumber. UInt64 stands apart because its upper half does not
    /// fit a long. The smaller types read only the low bytes of the long: for -2 as a short these
    /// are FE FF, which is -2 again.
    /// </summary>
    private static T Cast<T>(double number)
    {
        switch (Kind<T>.Code)
        {
            case TypeCode.Double: return Unsafe.As<double, T>(ref number);
            case TypeCode.Single: { var n = (float)number; return Unsafe.As<float, T>(ref n); }
            case TypeCode.UInt64: { var n = (ulong)number; return Unsafe.As<ulong, T>(ref n); }
            default: { var n = (long)number; return Unsafe.As<long, T>(ref n); } // little-endian: the low bytes come first
        }
    }

    /// <summary>The value as an object of the type, or null when it does not fit.</summary>
    public static object? ToObject(LuaValue value, Type type)
    {
        // Null stands both for nil and for a value that does not fit, so a caller that must tell
        // them apart has to check for nil first.
        if (type.IsValueType)
            return ToBox(value, Nullable.GetUnderlyingType(type) ?? type);

        switch (value.Type)
        {
            case LuaValueType.String:
                return type.IsAssignableFrom(typeof(string)) ? value.Read<string>() : null;
            case LuaValueType.Number when type == typeof(string):
                // Whole numbers below 1e18 are written by way of long: 1e17 gives
                // 100000000000000000 and not 1E+17. The invariant culture keeps the point in 2.5
                // on every device.
                return TextOf(value.Read<double>());
            case LuaValueType.Number:
                return type == typeof(object) ? value.Read<double>() : null;
            case LuaValueType.Boolean:
                return type == typeof(object) ? value.ToBoolean() : null;
            case LuaValueType.Table:
                var table = value.Read<LuaTable>();
                // A parameter of type object gets the table itself; a copy is made only for types
                // that cannot hold a LuaTable.
                return type.IsAssignableFrom(typeof(LuaTable)) ? table : ScriptCollections.Copy(table, type);
            case LuaValueType.Function:
                var function = value.Read<LuaFunction>();
                // The order matters: object and LuaFunction keep the function as it is. Each
                // conversion to IEnumerator makes a new coroutine, so the same function can run
                // several times side by side.
                return type.IsInstanceOfType(function) ? function
                    : type.IsSubclassOf(typeof(Delegate)) ? ScriptDelegate.Get(function, type)
                    : type == typeof(IEnumerator) ? new ScriptRoutine(function)
                    : null;
            case LuaValueType.Thread when type == typeof(IEnumerator):
                // Unlike a function, a thread is not started anew: two routines made from it go on
                // with the same coroutine.
                return new ScriptRoutine(value.Read<LuaState>());
            case LuaValueType.Thread:
                var thread = value.Read<LuaState>();
                return type.IsInstanceOfType(thread) ? thread : null;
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
        if (type == typeof(LuaValue))
            return value;

        var code = Type.GetTypeCode(type);
        // Nil becomes false here, not null. TryTo has already answered nil for a bool? before it
        // gets this far.
        if (code == TypeCode.Boolean)
            return value.ToBoolean();

        // Gives the very box that the script holds; the copy is made when the caller unboxes it.
        if (!IsNumber(code))
            return ScriptObject.TargetOf(value) is { } target && type.IsInstanceOfType(target) ? target : null;

        // The number is already cut off, so ChangeType has nothing to round: 2.7 becomes 2, though
        // Convert alone would make it 3. An enum has the code of its numbers and would come out as
        // a bare int without its own case, and ChangeType throws for a double that should become a
        // char.
        return !TryToNumber(value, code, out var number) ? null
            : type.IsEnum ? Enum.ToObject(type, (long)number)
            : code == TypeCode.Char ? (char)number
            : Convert.ChangeType(number, code, CultureInfo.InvariantCulture);
    }
}
