using System.Reflection;
using System.Text;
using System.Xml;
using Lua;

namespace Meridel;

/// <summary>Which classes scripts see, and under which names.</summary>
[NoOverrides]
internal static class ScriptTypes
{
    /// <summary>All their public types are open to scripts.</summary>
    public static readonly List<(Assembly Assembly, string Namespace)> Homes = [(typeof(Game).Assembly, nameof(Meridel))];

    /// <summary>
    /// What scripts may use of the engine, besides its components and enums. The game needs more of it in public, and some
    /// of that opens any file: so a new type is closed until it is named here.
    /// </summary>
    private static readonly HashSet<Type> OfEngine =
    [
        typeof(Color), typeof(Rect), typeof(Bounds), typeof(Ray), typeof(Curve), typeof(CurveKey), typeof(Chance), typeof(SameMath),
        typeof(Signal<>),
        typeof(App), typeof(Device), typeof(Settings), typeof(EngineLog), typeof(Input), typeof(Touch), typeof(Gestures),
        typeof(Clock), typeof(EngineObject), typeof(EngineObjects), typeof(Node), typeof(Layers), typeof(Routine), typeof(Wait),
        typeof(Scenes), typeof(Assets), typeof(DataAsset), typeof(RawAsset), typeof(Request<>),
        typeof(Space), typeof(RayHit), typeof(GridPath),
        typeof(Clip), typeof(ClipState), typeof(Tween), typeof(Easing),
        typeof(Shader), typeof(Material), typeof(Texture), typeof(RenderTarget), typeof(Sprite), typeof(Mesh),
        typeof(SceneLook), typeof(Fog), typeof(Quality), typeof(Sound), typeof(SoundBus),
        typeof(Font), typeof(TextStyle), typeof(Typography), typeof(StateLook), typeof(PointerData),
    ];

    private static readonly Type[] OfFramework =
    [
        typeof(Vector2), typeof(Vector3), typeof(Vector4), typeof(Quaternion),
        typeof(FileMode), typeof(StringBuilder), typeof(Random), typeof(XmlElement),
    ];

    private static readonly Dictionary<string, LuaValue> Named = [];

    /// <summary>
    /// Whether scripts may use the members of a type. All others pass through them as closed things,
    /// so nobody gets at files, processes or reflection by way of some object.
    /// </summary>
    public static bool IsOpen(Type type)
    {
        if (type.IsArray || Array.IndexOf(OfFramework, type) >= 0)
            return true;

        if (type.Namespace is "System.Collections.Generic" or "System.Collections.ObjectModel")
            return true;

        if (type.Assembly == typeof(Component).Assembly)
        {
            return type.IsEnum || type.IsAssignableTo(typeof(Component))
                || OfEngine.Contains(type.IsGenericType ? type.GetGenericTypeDefinition() : type);
        }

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
        {
            var type = TypeOf(name);
            Named[name] = found = type is { IsGenericTypeDefinition: true }
                ? ScriptGenerics.Class(type)
                : ScriptValue.FromObject(type);
        }

        return found;
    }

    private static Type? TypeOf(string name)
    {
        foreach (var home in Homes)
        {
            if (OpenTypeIn(home.Assembly, $"{home.Namespace}.{name}") is { } type)
                return type;
        }

        return OpenTypeIn(typeof(Component).Assembly, $"{nameof(Engine)}.{name}") ?? Array.Find(OfFramework, v => v.Name == name);
    }

    private static Type? OpenTypeIn(Assembly assembly, string name) =>
        (assembly.GetType(name) ?? assembly.GetType($"{name}`1")) is { IsPublic: true } type && IsOpen(type) ? type : null;
}
