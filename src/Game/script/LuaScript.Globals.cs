using Lua;

namespace Meridel;

// The functions by which modules reach each other and the log.
public sealed partial class LuaScript
{
    private const string LuaTag = "[Lua]";

    // Deeper stacks than this have something to tell beyond the place itself, which the message names.
    private const int TraceLevel = 20;
    private const string EmptyTrace = "\nstack traceback:";

    private static LuaFunction? traceFunc;

    internal static void AddGlobals(LuaTable globals)
    {
        globals["include"] = new LuaFunction(
            "include", static (context, _) => new(context.Return(LuaInclude(context.GetArgument<string>(0)))));
        globals["attach"] = new LuaFunction(
            "attach", static (context, _) => new(context.Return(LuaAttach(context.GetArgument<string>(0)))));
        globals["print"] = new LuaFunction("print", static (context, _) =>
        {
            LuaDebugLog(string.Join('\t', Array.ConvertAll(context.Arguments.ToArray(), TextOf)));
            return new(context.Return());
        });
    }

    /// <summary>The environment of the shared script, which has run.</summary>
    private static LuaValue LuaInclude(string name)
    {
        if (TryLoad(Cached(name)) is { scriptEnv: { } environment })
            return environment;

        Repo.LogError($"Lua module:{name} not found");
        return LuaValue.Nil;
    }

    /// <summary>The environment that the module fills whenever it runs, so that two modules can know each other.</summary>
    private static LuaValue LuaAttach(string name)
    {
        var script = Cached(name);
        script.createScriptEnv();
        return script.scriptEnv!;
    }

    // Whoever prints looks at the terminal, where the log shows such a line only with all the others.
    private static void LuaDebugLog(string msg)
    {
        if (!Repo.IsLog)
            return;

        var line = msg.Contains(LuaTag) ? msg : $"{LuaTag} {msg}";
        var traced = line + traceback();
        if (Repo.I is null)
        {
            EngineLog.Write(LogKind.Info, traced);
            return;
        }

        Repo.Log(traced);
        if (!DebugOption.showAllLog)
            EngineLog.Write(LogKind.Info, line);
    }

    private static string TextOf(LuaValue value) => ScriptObject.TargetOf(value)?.ToString() ?? value.ToString();

    // Forgotten by every reload, since a module may set another.
    private static LuaFunction? TraceFunction => traceFunc ??=
        luaEnv.Environment["debug"].TryRead<LuaTable>(out var debug) ? LuaEnvironment.FunctionIn(debug, "traceback") : null;

    /// <summary>The stack of the running script, from the twentieth call on.</summary>
    public static string traceback() =>
        TraceFunction is not { } trace ? ""
        : luaEnv.CallStackFrameCount < TraceLevel ? EmptyTrace
        : new ScriptCall(trace).With("").With(TraceLevel).Answer<string>() ?? "";

    /// <summary>The stack on which a coroutine failed.</summary>
    internal static string? TraceOf(LuaState thread) =>
        TraceFunction is { } trace ? new ScriptCall(trace).With(thread).Answer<string>() : null;
}
