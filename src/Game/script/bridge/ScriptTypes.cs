using System.Reflection;
using Lua;

namespace Meridel;

/// <summary>Which classes scripts see, and under which names.</summary>
[NoOverrides]
internal static class ScriptTypes
{
    /// <summary>Their public types are open to scripts.</summary>
    public static readonly List<(Assembly Assembly, string Namespace)> Homes =
    [
        (typeof(Game).Assembly, nameof(Meridel)),
        (typeof(Component).Assembly, nameof(Engine)),
    ];

    private static readonly Type[] Vectors = [typeof(Vector2), typeof(Vector3), typeof(Vector4), typeof(Quaternion)];
    private static readonly Dictionary<string, LuaValue> Named = [];

    /// <summary>
    /// Whether scripts may use the members of a type. All others pass through them as closed things,
    /// so nobody gets at files, processes or reflection by way of some object.
    /// </summary>
    public static bool IsOpen(Type type)
    {
        if (type.IsArray || type.Namespace == "System.Collections.Generic" || Array.IndexOf(Vectors, type) >= 0)
            return true;

        foreach (var home in Homes)
        {
            if (home.Assembly == type.Assembly)
                return true;
        }

        return false;
    }

    /// <summary>The class of that bare name, or nil.</summary>
    public static LuaValue Find(string name)
    {
        if (!Named.TryGetValue(name, out var found))
            Named[name] = found = ScriptValue.FromObject(TypeOf(name));

        return found;
    }

    private static Type? TypeOf(string name)
    {
        foreach (var home in Homes)
        {
            if (home.Assembly.GetType($"{home.Namespace}.{name}") is { IsPublic: true, IsGenericType: false } type)
                return type;
        }

        return Array.Find(Vectors, v => v.Name == name);
    }
}
