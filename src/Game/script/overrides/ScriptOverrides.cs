using System.Reflection;
using Lua;
using Lua.Runtime;
using Body = System.Func<Lua.LuaFunctionExecutionContext, System.Threading.CancellationToken, System.Threading.Tasks.ValueTask<int>>;

namespace Meridel;

/// <summary>Lets scripts replace compiled methods while the game runs.</summary>
[NoOverrides]
public static class ScriptOverrides
{
    private const BindingFlags Declared =
        BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    private static readonly Lazy<Dictionary<string, Type>> Types = new(FindTypes); // by the beginnings of their keys
    private static readonly List<ScriptOverride> InForce = [];
    private static readonly Dictionary<string, (FieldInfo Slot, Body Body)> Originals = [];

    /// <summary>
    /// From now on the function answers in place of the method; nil gives the compiled method back.
    /// The function gets the object, then the arguments, and returns the result, then what out and
    /// ref parameters shall hold. A class that inherits the method can be named, too: then the function
    /// answers for its objects alone. False when there is no such method.
    /// </summary>
    public static bool Set(LuaFunctionExecutionContext caller, string key, LuaFunction? function)
    {
        var found = MethodsOf(key, out var heir);
        if (found.Count != 1 || SlotOf(found[0]) is not { } slot || heir is not null && found[0].IsStatic)
        {
            Repo.LogError($"'{key}' not replaced: {WhyNot(found)}");
            return false;
        }

        if (InForce.Find(o => o.Slot == slot && o.Heir == heir) is { } old)
            Clear([old]);

        if (function is not null)
        {
            var made = new ScriptOverride(slot, heir, ModuleOf(caller), function);
            made.Apply();
            InForce.Add(made);
        }

        return true;
    }

    /// <summary>Runs the compiled method once: key, object, arguments. A replacement calls its own method by this.</summary>
    public static ValueTask<int> Original(LuaFunctionExecutionContext caller, string key)
    {
        if (!Originals.TryGetValue(key, out var method))
            Originals[key] = method = CompileOriginal(caller, key);

        var replaced = ScriptOverride.In(method.Slot);
        replaced?.StandsBack = true;
        try
        {
            return method.Body(caller with { ArgumentCount = caller.ArgumentCount - 1 }, default);
        }
        finally
        {
            replaced?.StandsBack = false; // still set when the arguments were wrong
        }
    }

    private static (FieldInfo Slot, Body Body) CompileOriginal(LuaFunctionExecutionContext caller, string key)
    {
        // What has no slot is not for scripts: the bridge's own methods would open any class to them.
        var found = MethodsOf(key, out _);
        if (found.Count != 1 || SlotOf(found[0]) is not { } slot)
            throw new LuaRuntimeException(caller.State, $"there is no method '{key}' that a script can replace");

        if (found[0].ContainsGenericParameters)
            throw new LuaRuntimeException(caller.State, $"'{key}' is generic: a script can replace it, but not call it");

        return (slot, ScriptBody.Compile(found[0], exact: true));
    }

    internal static ScriptOverride[] SetBy(string module) => InForce.Count == 0 ? [] : InForce.FindAll(o => o.Module == module).ToArray();

    internal static void Clear(ReadOnlySpan<ScriptOverride> overrides)
    {
        foreach (var one in overrides)
        {
            one.Clear();
            InForce.Remove(one);
        }
    }

    internal static void ClearAll() => Clear(InForce.ToArray());

    /// <summary>The key of a method of the game, whether it has a slot or not.</summary>
    internal static string KeyOf(MethodInfo method)
    {
        // A closed generic class shares the slots of the open one.
        if (method.DeclaringType!.IsConstructedGenericType)
            method = (MethodInfo)method.Module.ResolveMethod(method.MetadataToken)!;

        var type = method.DeclaringType!;
        var isOverloaded = type.GetMember(method.Name, MemberTypes.Method, Declared).Length > 1;
        return OverrideKey.Of(type.FullName!, method.Name, isOverloaded ? ParametersOf(method) : null);
    }

    private static string[] ParametersOf(MethodInfo method) => Array.ConvertAll(method.GetParameters(), p => p.ParameterType.ToString());

    private static FieldInfo? SlotOf(MethodInfo method) => typeof(OverrideSlots).GetField(KeyOf(method), Declared);

    /// <summary>
    /// The methods that a key may mean: those of the class that it names, or of the nearest base that has any. The class
    /// is given back as the heir when it only inherits them.
    /// </summary>
    private static List<MethodInfo> MethodsOf(string key, out Type? heir)
    {
        heir = null;
        var found = new List<MethodInfo>();
        for (var dot = key.IndexOf('.'); dot >= 0; dot = key.IndexOf('.', dot + 1))
        {
            if (!Types.Value.TryGetValue(key[..(dot + 1)], out var type))
                continue;

            for (var t = type; t is not null && t.Assembly == type.Assembly; t = t.BaseType)
            {
                foreach (var method in t.GetMethods(Declared))
                {
                    if (Means(key.AsSpan(dot + 1), method) && (t == type || !method.IsPrivate))
                        found.Add(method);
                }

                if (found.Count == 0)
                    continue;

                heir = t == type ? null : type;
                return found;
            }
        }

        return found;
    }

    private static Dictionary<string, Type> FindTypes()
    {
        var types = new Dictionary<string, Type>();
        foreach (var type in typeof(OverrideSlots).Assembly.GetTypes())
            types.TryAdd(OverrideKey.Of(type.FullName!, "", null), type);

        return types;
    }

    // "Method" or "Method(int,string)".
    private static bool Means(ReadOnlySpan<char> name, MethodInfo method) =>
        name.StartsWith(method.Name, StringComparison.Ordinal)
        && (name.Length == method.Name.Length || name.SequenceEqual(OverrideKey.Of("", method.Name, ParametersOf(method)).AsSpan(1)));

    private static string WhyNot(List<MethodInfo> found)
    {
        if (found.Count == 0 || SlotOf(found[0]) is null)
            return "there is no such method";

        var keys = string.Join(", ", found.ConvertAll(KeyOf));
        return found.Count > 1 ? $"say which: {keys}" : $"it has no object, so only {keys} can be replaced";
    }

    // The module whose code made the call.
    private static string ModuleOf(LuaFunctionExecutionContext caller)
    {
        var frames = caller.State.GetCallStackFrames();
        for (var i = frames.Length - 1; i >= 0; i--)
        {
            if (frames[i].Function is LuaClosure script)
                return script.Proto.ChunkName.TrimStart('@');
        }

        return "";
    }
}
