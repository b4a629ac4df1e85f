/*
 * Chooses a copying method by the kind of a type and keeps it as a delegate in a static field of
 * the generic StoredCopy, so the reflection is done once per type. Containers and compiled structs
 * call Of again for what they hold, which builds those delegates only when they are first needed.
 * References to nodes and components are swapped through PendingCopy, so it must be set before the
 * values are copied.
 */
using System.Reflection;
using System.Reflection.Emit;

namespace Engine;

/// <summary>
/// Copies a stored value for a copy of its owner: references into the cloned tree lead to its copy, containers are made
/// anew.
/// </summary>
internal static class StoredCopy<T>
{
    private static readonly Func<T, T> Copy = (Func<T, T>)StoredCopy.For(typeof(T));

    /// <summary>
    /// CompileForStruct finds this method by the text "Of", so a rename or an overload fails only
    /// at run time.
    /// </summary>
    public static T Of(T value) => value is null ? value : Copy(value);
}

internal static class StoredCopy
{
    private const BindingFlags Instance = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    public static Delegate For(Type type)
    {
        // Must come before the test for EngineObject: engine objects other than nodes and
        // components are shared, and only what is left, such as Node, is retargeted.
        if (StoredTypes.IsShared(type))
            return Make(nameof(Same), type, type);
        if (typeof(EngineObject).IsAssignableFrom(type))
            return Make(nameof(Retarget), type, type);

        if (type.IsArray)
        {
            var item = type.GetElementType()!;
            return Make(StoredTypes.IsShared(item) ? nameof(CopyPlainArray) : nameof(CopyArray), item, type);
        }

        if (StoredTypes.IsList(type))
        {
            var item = type.GenericTypeArguments[0];
            return Make(StoredTypes.IsShared(item) ? nameof(CopyPlainList) : nameof(CopyList), item, type);
        }

        return type.IsValueType ? CompileForStruct(type) : Make(nameof(CopyObject), type, type);
    }

    /// <summary>
    /// The argument fills the method's type parameter, while type is the whole value: CopyArray
    /// with Node gives a function from Node[] to Node[]. The lookup sees non-public methods only.
    /// </summary>
    private static Delegate Make(string method, Type argument, Type type) =>
        typeof(StoredCopy).GetMethod(method, BindingFlags.Static | BindingFlags.NonPublic)!
            .MakeGenericMethod(argument)
            .CreateDelegate(typeof(Func<,>).MakeGenericType(type, type));

    private static T Same<T>(T value) => value;

    private static T Retarget<T>(T value) where T : EngineObject => value.PendingCopy as T ?? value;

    private static T[] CopyPlainArray<T>(T[] values) => [.. values];

    private static List<T> CopyPlainList<T>(List<T> values) => [.. values];

    private static T[] CopyArray<T>(T[] values)
    {
        var copy = new T[values.Length];
        for (var i = 0; i < copy.Length; i++)
            copy[i] = StoredCopy<T>.Of(values[i]);

        return copy;
    }

    private static List<T> CopyList<T>(List<T> values)
    {
        var copy = new List<T>(values.Count);
        foreach (var value in values)
            copy.Add(StoredCopy<T>.Of(value));

        return copy;
    }

    private static T CopyObject<T>(T value) where T : class
    {
        // The runtime type, since the declared one may be a base class whose copy would lose
        // members. It needs a constructor without parameters, which may be private.
        var type = value.GetType();
        var copy = Activator.CreateInstance(type, nonPublic: true)!;
        FieldMap.Of(type).Copy(value, copy);
        return (T)copy;
    }

    /// <summary>value.A = StoredCopy.Of(value.A) for each member that is not shared; return value.</summary>
    private static Delegate CompileForStruct(Type type)
    {
        var method = new DynamicMethod($"Copy {type.Name}", type, [type], typeof(StoredCopy).Module, skipVisibility: true);
        var code = method.GetILGenerator();
        // The argument is already a copy of the struct, so shared fields need no code. With a
        // float and an int[], only the array gets a call to Of.
        foreach (var field in type.GetFields(Instance))
        {
            if (StoredTypes.IsShared(field.FieldType))
                continue;

            code.Emit(OpCodes.Ldarga_S, (byte)0);
            code.Emit(OpCodes.Ldarg_0);
            code.Emit(OpCodes.Ldfld, field);
            code.Emit(OpCodes.Call, typeof(StoredCopy<>).MakeGenericType(field.FieldType).GetMethod("Of")!);
            code.Emit(OpCodes.Stfld, field);
        }

        code.Emit(OpCodes.Ldarg_0);
        code.Emit(OpCodes.Ret);
        return method.CreateDelegate(typeof(Func<,>).MakeGenericType(type, type));
    }
}
