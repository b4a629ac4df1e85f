using Lua;
using Lua.Runtime;

namespace Meridel;

/// <summary>Script errors as people read them.</summary>
[NoOverrides]
internal static class ScriptErrors
{
    private const string Prefix = "Lua-CSharp: "; // the interpreter signs its messages

    /// <param name="called">Named when the trace has no line of a script, as after "return obj:Method()".</param>
    public static void Log(Exception error, LuaFunction? called = null) => Repo.LogException((object)Describe(error, called));

    /// <summary>In which module and line what happened, and who called: scripts first, then compiled code.</summary>
    public static string Describe(Exception error, LuaFunction? called = null)
    {
        if (error is not LuaRuntimeException script)
            return error is LuaCompileException ? error.Message : error.ToString();

        var message = script.Message;
        if (message.StartsWith(Prefix, StringComparison.Ordinal))
            message = message[Prefix.Length..];

        var trace = script.LuaTraceback?.ToString() ?? "";
        var place = PlaceIn(trace);
        var lastResort = place is null && called is not null ? $"{PlaceOf(called)}: " : "";
        return script.InnerException switch
        {
            null => $"{lastResort}{message}\n{trace}",
            LuaCompileException inner => $"{inner.Message}\n{trace}",
            var inner => $"{place ?? lastResort}{message}\n{trace}\n{inner}",
        };
    }

    // "game.network:12: ", from the first line of the trace that is a script's.
    private static string? PlaceIn(string trace)
    {
        foreach (var line in trace.Split('\n'))
        {
            var end = line.IndexOf(": in ", StringComparison.Ordinal);
            if (end > 0 && !line.StartsWith("\t[C#]", StringComparison.Ordinal))
                return line[1..(end + 2)];
        }

        return null;
    }

    /// <summary>Where a function of a script begins.</summary>
    public static string PlaceOf(LuaFunction function) =>
        function is LuaClosure { Proto: var code } ? $"{code.ChunkName.TrimStart('@')}:{code.LineDefined}" : function.Name;

    public static string NameOf(in LuaValue value) => ScriptObject.TargetOf(value)?.GetType().Name ?? value.TypeToString();
}
