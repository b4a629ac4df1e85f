using System.Reflection;

namespace Engine;

/// <summary>
/// What stored members can hold: numbers, texts, enums, curves, references to engine objects, and arrays, lists, structs
/// and plain classes of these. A plain class has nothing else in it: no private state, no callbacks, nothing of its own kind.
/// </summary>
internal static class StoredTypes
{
    private const BindingFlags Instance = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
    private const int DeepestNesting = 8;

    public static bool Has(Type type) => Has(type, 0);

    /// <summary>A copy of the owner can take the value as it is.</summary>
    public static bool IsShared(Type type)
    {
        if (typeof(EngineObject).IsAssignableFrom(type))
            return type != typeof(EngineObject) && type != typeof(Node) && !typeof(Component).IsAssignableFrom(type);

        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || type == typeof(Curve))
            return true;

        return type.IsValueType && Array.TrueForAll(type.GetFields(Instance), static f => IsShared(f.FieldType));
    }

    public static bool IsList(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>);

    private static bool Has(Type type, int nesting)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || type == typeof(Curve)
            || typeof(EngineObject).IsAssignableFrom(type))
            return true;

        if (type.IsSZArray)
            return Has(type.GetElementType()!, nesting);

        if (IsList(type) || Nullable.GetUnderlyingType(type) is not null)
            return Has(type.GenericTypeArguments[0], nesting);

        return nesting < DeepestNesting && IsData(type, nesting + 1);
    }

    private static bool IsData(Type type, int nesting)
    {
        if (!type.IsValueType && (type.IsAbstract || type.GetConstructor(Instance, []) is null))
            return false;

        var fields = type.GetFields(Instance);
        return fields.Length > 0 && Array.TrueForAll(fields, f => IsOpen(f) && Has(f.FieldType, nesting));
    }

    // The fields behind plain properties count as public.
    private static bool IsOpen(FieldInfo field) =>
        (field.IsPublic || field.Name[0] == '<') && (!field.IsInitOnly || field.DeclaringType!.IsValueType);
}
