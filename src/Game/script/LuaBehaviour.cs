/*
 * Ties a script module to the life of a scene object. On creation ReloadLuaFile makes an
 * environment, fills it, runs the module in it, looks up the hooks once and calls awake. Later
 * notices from the engine go to those kept hooks through Call, which skips a missing one.
 * DisposeLua ends this with ondestroy and the release of the environment, and it also comes first
 * in a reload.
 */
using Lua;

namespace Meridel;

/// <summary>Runs a module for an object of the scene and tells it what happens to the object.</summary>
[NoOverrides]
public sealed class LuaBehaviour : Component, ILuaScriptBase
{
    public string luaFile = "";
    public string scriptName = "";
    public Injection[] injections = [];

    private LuaFunction? _luaStart, _luaOnDestroy, _luaOnEnable, _luaOnDisable;
    private LuaTable? _scriptEnv;

    public LuaTableInfo MyLuaTable { get; } = new();
    public string ScriptName => scriptName;
    public LuaTable? ScriptEnv => _scriptEnv;

    protected override void OnCreated() => ReloadLuaFile(false);
    protected override void OnStarted() => Call(_luaStart);
    protected override void OnEnabled() => Call(_luaOnEnable);
    protected override void OnDisabled() => Call(_luaOnDisable);
    protected override void OnDestroyed() => DisposeLua();

    public void ReloadLuaFile(bool forceReload)
    {
        DisposeLua();
        if (luaFile.Length == 0)
            return;

        _scriptEnv = LuaEnvironment.New();
        // Set before the module runs, so that its top-level code can already use self, G and the
        // injected objects.
        _scriptEnv["self"] = ScriptValue.From(this);
        _scriptEnv["G"] = LuaManager.SharedEnv;
        LuaParamsBind.Inject(injections, _scriptEnv);
        // On failure the environment stays without hooks: later notices do nothing, and DisposeLua
        // still releases it.
        if (!LuaScript.TryRun(luaFile, _scriptEnv))
            return;

        _luaStart = Hook("start");
        _luaOnDestroy = Hook("ondestroy");
        _luaOnEnable = Hook("onenable");
        _luaOnDisable = Hook("ondisable");
        Call(Hook("awake"));
    }

    public void DisposeLua()
    {
        // Runs before the release, while events still reach the module. The hooks are cleared
        // afterwards, so a second call does not run it again.
        Call(_luaOnDestroy);
        _luaStart = _luaOnDestroy = _luaOnEnable = _luaOnDisable = null;
        LuaEnvironment.Release(_scriptEnv);
        _scriptEnv = null;
    }

    public void RegisterLuaEvent(string eventName, string functionName)
    {
        if (_scriptEnv is not null)
            LuaEventManager.RegisterLuaEvent(eventName, _scriptEnv, functionName);
    }

    public void UnRegisterLuaEvent(string eventName, string functionName)
    {
        if (_scriptEnv is not null)
            LuaEventManager.UnRegisterLuaEvent(eventName, _scriptEnv, functionName);
    }

    public static LuaTable? GetTableByLuaBehaviour(Node? go, string? sScriptName) =>
        LuaParamsBind.GetTableEnv<LuaBehaviour>(go, sScriptName);

    private LuaFunction? Hook(string name) => LuaEnvironment.FunctionIn(_scriptEnv!, name);

    private static void Call(LuaFunction? hook)
    {
        if (hook is not null)
            new ScriptCall(hook).Finish();
    }
}
