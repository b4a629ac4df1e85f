using System.Text;
using Lua;
using Lua.Standard;

namespace Meridel;

/// <summary>The one interpreter of the process, and what all modules share.</summary>
[NoOverrides]
public static class LuaManager
{
    private static readonly string[] ClosedFunctions = ["dofile", "loadfile", "collectgarbage"];

    public static LuaState luaEnv { get; } = NewInterpreter();

    /// <summary>The clock of timers and calendars; tests bring their own.</summary>
    internal static TimeProvider Time { get; set; } = TimeProvider.System;

    /// <summary>The table that every module sees as "G".</summary>
    public static LuaTable SharedEnv { get; } = new() { ["G.isAndroid"] = true };

    /// <summary>The text of a module, or null.</summary>
    public static string? GetResLua(string luaName, bool forceReload = false) =>
        LuaModules.All.TryGetValue(luaName.ToLowerInvariant(), out var chunk) ? Encoding.UTF8.GetString(chunk) : null;

    public static void DebugLuaObject(string luaTrackBack, params object?[] debugObjects) =>
        EngineLog.Write(LogKind.Error, $"[Inspected Lua objects]{luaTrackBack}\r\n{string.Join(", ", debugObjects)}");

    /// <summary>Made for work outside the running game.</summary>
    public static void ReloadFix()
    {
        if (Game.Instance is null)
            EngineLog.Write(LogKind.Warning, "Reload Lua command only use in run mode.");
    }

    // Modules come from the network. They get the language, the time and the game's classes, but no
    // files, no processes and no way to run machine-made code, which can break the interpreter.
    private static LuaState NewInterpreter()
    {
        var lua = LuaState.Create();
        lua.OpenBasicLibrary();
        lua.OpenBitwiseLibrary();
        lua.OpenCoroutineLibrary();
        lua.OpenMathLibrary();
        lua.OpenStringLibrary();
        lua.OpenTableLibrary();
        lua.OpenOperatingSystemLibrary();
        lua.OpenDebugLibrary();

        var globals = lua.Environment;
        foreach (var name in ClosedFunctions)
            globals[name] = LuaValue.Nil;

        GiveToAllFunctions(lua, ScriptDelegate.OperatorsOfFunctions());
        Keep(globals, "os", "time", "date", "clock");
        Keep(globals, "debug", "traceback");
        globals["string"].Read<LuaTable>()["dump"] = LuaValue.Nil;
        LuaScript.AddGlobals(globals);

        // Classes of the game under their bare names; the names of their namespaces lead to the same ones.
        globals[nameof(Meridel)] = globals[nameof(Engine)] = globals;
        globals.Metatable = new LuaTable
        {
            ["__index"] = new LuaFunction("class", static (context, _) =>
                new(context.Return(context.Arguments[1].TryRead<string>(out var name) ? ScriptTypes.Find(name) : LuaValue.Nil))),
        };
        return lua;
    }

    // The interpreter offers this to scripts alone.
    private static void GiveToAllFunctions(LuaState lua, LuaTable metatable)
    {
        var setMetatable = lua.Environment["debug"].Read<LuaTable>()["setmetatable"].Read<LuaFunction>();
        lua.Stack.Push(setMetatable);
        lua.Stack.Push(metatable);
        lua.RunAsync(setMetatable, 2).GetAwaiter().GetResult();
        lua.Stack.PopUntil(0);
    }

    private static void Keep(LuaTable globals, string library, params ReadOnlySpan<string> functions)
    {
        var all = globals[library].Read<LuaTable>();
        var kept = new LuaTable();
        foreach (var name in functions)
            kept[name] = all[name];

        globals[library] = kept;
    }
}
