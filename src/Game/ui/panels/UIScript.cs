namespace Meridel;

/// <summary>Lets a Lua module live the life of a panel. A panel that is there before the scripts catches up with it.</summary>
public sealed class UIScript : Component
{
    /// <summary>The module's name below "Game.UI.".</summary>
    public string _scriptFile = "";

    private LuaScript? _script;
    private bool isStarted, isEnabled;

    /// <summary>None before the scripts are there.</summary>
    public LuaScript? GetScript() => _script;

    protected override void OnCreated()
    {
        if (LuaScript.inited)
            _onAwake();
        else
            LuaScript.onLuaInit += _onAwake;
    }

    protected override void OnStarted()
    {
        isStarted = true;
        Tell("Start");
    }

    protected override void OnEnabled()
    {
        isEnabled = true;
        Tell("OnEnable");
    }

    protected override void OnDisabled()
    {
        isEnabled = false;
        Tell("OnDisable");
        LuaScript.onLuaInit -= _onAwake;
    }

    protected override void OnDestroyed()
    {
        LuaScript.onLuaInit -= _onAwake;
        Tell("OnDestroy");
        LuaScript.Release(_script);
        _script = null;
    }

    private void _onAwake()
    {
        LuaScript.onLuaInit -= _onAwake;
        _script = LuaScript.Acquire("Game.UI." + _scriptFile);
        Tell("Awake");
        if (isEnabled)
            Tell("OnEnable");

        if (isStarted)
            Tell("Start");
    }

    private void Tell(string function) => _script?.Action(function, Node);
}
