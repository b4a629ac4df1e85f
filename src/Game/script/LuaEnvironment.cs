using Lua;

namespace Meridel;

/// <summary>The tables in which modules run: what one lacks is looked up among the globals.</summary>
[NoOverrides]
internal static class LuaEnvironment
{
    private static readonly LuaTable Live = NewFallback();
    private static readonly LuaTable Released = NewFallback(); // functions that still run find the globals as before

    /// <summary>Each unit has one: without room for a list, it is a quarter smaller.</summary>
    public static LuaTable New() => new(arrayCapacity: 0, dictionaryCapacity: 8) { Metatable = Live };

    /// <summary>Its owner is gone: events no longer reach it.</summary>
    public static void Release(LuaTable? environment) => environment?.Metatable = Released;

    public static bool IsReleased(LuaTable environment) => environment.Metatable == Released;

    public static LuaFunction? FunctionIn(LuaTable environment, string name) =>
        ValueIn(environment, name).TryRead<LuaFunction>(out var function) ? function : null;

    public static LuaValue ValueIn(LuaTable environment, string name) =>
        environment.TryGetValue(name, out var own) ? own : Field(environment, name);

    /// <summary>By way of metatables, as scripts read it.</summary>
    public static LuaValue Field(LuaValue of, string name) => LuaManager.luaEnv.GetTableAsync(of, name).GetAwaiter().GetResult();

    private static LuaTable NewFallback() => new() { ["__index"] = LuaManager.luaEnv.Environment };
}
