namespace Meridel;

/// <summary>Hands what happens in a trigger volume, and the timers started on it, to a Lua module of its own.</summary>
public sealed class ScriptTrigger : Component, IContacts, IEveryFrame
{
    private LuaScript? _script;
    private TimerManager? _timerManager;

    public int _triggerId = -1;

    /// <summary>The module's name below "Game.Trigger.".</summary>
    public string _scriptFile = "";

    /// <summary>Which contacts the module hears of.</summary>
    public bool _triggerEnter = true, _triggerStay, _triggerExit = true;

    public int TriggerId => _triggerId;

    public TimerManager? TimerManager => _timerManager;

    public void OnTimer(int timerId) => _script?.Action("OnTimer", this, timerId);

    void IEveryFrame.EveryFrame() => _timerManager?.Update();

    void IContacts.ContactBegan(Volume other) => Tell(_triggerEnter, "OnTriggerEnter", other);

    void IContacts.ContactStayed(Volume other) => Tell(_triggerStay, "OnTriggerStay", other);

    void IContacts.ContactEnded(Volume other) => Tell(_triggerExit, "OnTriggerExit", other);

    protected override void OnCreated()
    {
        _timerManager = new TimerManager(OnTimer); // first, for the module may start a timer as it wakes
        if (string.IsNullOrEmpty(_scriptFile))
            return;

        _script = LuaScript.Create("Game.Trigger." + _scriptFile);
        _script?.Action("Awake", this);
    }

    protected override void OnDestroyed()
    {
        _timerManager?.Release();
        _timerManager = null;
        LuaScript.Destroy(_script);
        _script = null;
    }

    private void Tell(bool isWanted, string function, Volume other)
    {
        if (isWanted)
            _script?.Action(function, this, other);
    }
}
