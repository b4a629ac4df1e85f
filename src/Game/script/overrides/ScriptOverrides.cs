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

    private static readonly List<ScriptOverride> InForce = [];
    private static readonly Dictionary<string, Body> Originals = [];

    /// <summary>
    /// From now on the function answers in place of the method; nil gives the compiled method back.
    /// The function gets the object, then the arguments, and returns the result, then what out and
    /// ref parameters shall hold. False when there is no such method.
    /// </summary>
    public static bool Set(LuaFunctionExecutionContext caller, string key, LuaFunction? function)
    {
        if (typeof(OverrideSlots).GetField(key, Declared) is not { } slot)
        {
            Repo.LogError($"'{key}' not replaced: {WhyNot(key)}");
            return false;
        }

        if (ScriptOverride.In(slot) is { } old)
            Clear([old]);

        if (function is not null)
        {
            var made = new ScriptOverride(slot, ModuleOf(caller), function);
            made.Apply();
            InForce.Add(made);
        }

        return true;
    }

    /// <summary>Runs the compiled method once: key, object, arguments. A replacement calls its own method by this.</summary>
    public static ValueTask<int> Original(LuaFunctionExecutionContext caller, string key)
    {
        // What has no slot is not for scripts: the bridge's own methods would open any class to them.
        var slot = typeof(OverrideSlots).GetField(key, Declared)
            ?? throw new LuaRuntimeException(caller.State, $"there is no method '{key}' that a script can replace");
        if (!Originals.TryGetValue(key, out var body))
        {
            var method = MethodOf(key) ?? throw new LuaRuntimeException(caller.State, $"there is no method '{key}'");
            if (method.ContainsGenericParameters)
                throw new LuaRuntimeException(caller.State, $"'{key}' is generic: a script can replace it, but not call it");

            Originals[key] = body = ScriptBody.Compile(method, exact: true);
        }

        var replaced = ScriptOverride.In(slot);
        replaced?.StandsBack = true;
        try
        {
            return body(caller with { ArgumentCount = caller.ArgumentCount - 1 }, default);
        }
        finally
        {
            replaced?.StandsBack = false; // still set when the arguments were wrong
        }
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
        var type = method.DeclaringType!;
        var isOverloaded = type.GetMember(method.Name, MemberTypes.Method, Declared).Length > 1;
        var parameters = Array.ConvertAll(method.GetParameters(), p => p.ParameterType.ToString());
        return OverrideKey.Of(type.FullName!, method.Name, isOverloaded ? parameters : null);
    }

    internal static MethodInfo? MethodOf(string key)
    {
        foreach (var type in typeof(OverrideSlots).Assembly.GetTypes())
        {
            if (!key.StartsWith(OverrideKey.Of(type.FullName!, "", null), StringComparison.Ordinal))
                continue;

            foreach (var method in type.GetMethods(Declared))
            {
                if (KeyOf(method) == key)
                    return method;
            }
        }

        return null;
    }

    private static string WhyNot(string key)
    {
        var overloads = new List<string>();
        foreach (var slot in typeof(OverrideSlots).GetFields(Declared))
        {
            if (slot.Name.StartsWith(key + "(", StringComparison.Ordinal))
                overloads.Add(slot.Name);
        }

        return overloads.Count == 0 ? "there is no such method" : "say which: " + string.Join(", ", overloads);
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
