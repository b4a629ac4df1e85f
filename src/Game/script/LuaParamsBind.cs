/*
 * Gives a scene object a script environment that holds just its injected objects, made on creation
 * and released on destruction. Its static helpers also serve LuaBehaviour: Inject fills an
 * environment from a template's list, and GetTableEnv searches a node's components of one type for
 * an environment.
 */
using Lua;

namespace Meridel;

/// <summary>Shows scripts the objects that a template names, without a module of its own.</summary>
[NoOverrides]
public sealed class LuaParamsBind : Component, ILuaScriptBase
{
    public string scriptName = "";
    public Injection[] injections = [];

    private LuaTable? _scriptEnv;

    public string ScriptName => scriptName;
    public LuaTable? ScriptEnv => _scriptEnv;

    protected override void OnCreated() => ReloadLuaFile(false);

    protected override void OnDestroyed() => DisposeLua();

    public void ReloadLuaFile(bool forceReload)
    {
        // Releases the previous environment first, so that a reload does not leave it live.
        DisposeLua();
        _scriptEnv = LuaEnvironment.New();
        Inject(injections, _scriptEnv);
    }

    public void DisposeLua()
    {
        LuaEnvironment.Release(_scriptEnv);
        _scriptEnv = null;
    }

    /// <summary>The environment of the object's component of that name, or of its first one.</summary>
    public static LuaTable? GetTableEnv<T>(Node? go, string? sScriptName) where T : Component, ILuaScriptBase
    {
        var components = new List<T>();
        go.OrNull()?.GetAll(components);
        foreach (var component in components)
        {
            // The first match ends the search, even if its environment is null.
            if (string.IsNullOrEmpty(sScriptName) || component.ScriptName == sScriptName)
                return component.ScriptEnv;
        }

        return null;
    }

    public static LuaTable? GetScriptTable(Node? go, string? scriptName) => GetTableEnv<LuaParamsBind>(go, scriptName);

    internal static void Inject(Injection[] injections, LuaTable environment)
    {
        // Of two injections with the same name, the later one wins.
        foreach (var injection in injections)
            environment[injection.name] = ScriptValue.FromObject(injection.value);
    }
}
