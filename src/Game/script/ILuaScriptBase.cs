using Lua;

namespace Meridel;

/// <summary>A component that carries a script environment, found by its name.</summary>
public interface ILuaScriptBase
{
    string ScriptName { get; }
    LuaTable? ScriptEnv { get; }
}

/// <summary>An object that a template hands to its script under a name.</summary>
public sealed class Injection
{
    public string name = "";
    public EngineObject? value;
}
