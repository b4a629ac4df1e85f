/*
 * Maps simple class names to subclasses of EngineObject; the table is built by the first Find and
 * dropped when Use gets other assemblies.
 */
using System.Reflection;

namespace Engine;

/// <summary>Classes that files and scripts name, from the engine and the assemblies in WorldOptions.</summary>
internal static class TypeNames
{
    private static Assembly[] _assemblies = [];
    private static Dictionary<string, Type>? _types;

    public static Type? Find(string name) => (_types ??= Collect()).GetValueOrDefault(name);

    public static void Use(Assembly[] assemblies)
    {
        // An equal list keeps the table, so what World.WarmUp has collected still serves the world
        // made after it.
        if (assemblies.AsSpan().SequenceEqual(_assemblies))
            return;

        _assemblies = assemblies;
        _types = null;
    }

    public static void Reset() => Use([]);

    private static Dictionary<string, Type> Collect()
    {
        var types = new Dictionary<string, Type>();
        AddFrom(typeof(TypeNames).Assembly, types);
        foreach (var assembly in _assemblies)
            AddFrom(assembly, types);

        return types;
    }

    private static void AddFrom(Assembly assembly, Dictionary<string, Type> types)
    {
        foreach (var type in assembly.GetTypes())
        {
            // The first class of a name wins, and the engine's own assembly is read first.
            if (type.IsSubclassOf(typeof(EngineObject)))
                types.TryAdd(type.Name, type);
        }
    }
}
