namespace Meridel;

// What a unit does in the steps of the battle. A dead one goes on until its body is released: it plays its death.
public abstract partial class Agent
{
    private const int StepsInSlowTier = 15;

    /// <summary>Seconds that this life has been stepped.</summary>
    public float m_fSinceTimeLogic;

    private int _lifeTime = -1;

    /// <summary>Seconds after which it ends by itself; -1 = never.</summary>
    public int LifeTime
    {
        get => _lifeTime;
        set => _lifeTime = value;
    }

    public override void FrameMove(FPS_INTERVAL fpsInterval)
    {
        // What belongs to every sixth step runs in each, for it has to look smooth.
        if (fpsInterval == FPS_INTERVAL.FPS_INTERVAL_198 || !_startHasRun || Room.Current is null)
            return;

        if (TsTime.IsPause)
        {
            if (!IsStockade())
                _animManager.StopCurAnimation();

            return;
        }

        if (IsWaitingForPreLoads)
            return;

        switch (fpsInterval)
        {
            case FPS_INTERVAL.FPS_INTERVAL_30: FrameMove_30(); break;
            case FPS_INTERVAL.FPS_INTERVAL_495: FrameMove_495(); break;
            case FPS_INTERVAL.FPS_INTERVAL_990: FrameMove_990(); break;
        }
    }

    public void FrameMove_30()
    {
        m_fSinceTimeLogic += TsTime.deltaTime;
        _animManager.Update();
        _blackBoard.Update();
        _navGridAgent?.FrameMove();
        FrameMove_198();
    }

    public void FrameMove_198()
    {
        _animManager.PlayCurAnimation();
        _sensorEye.Update();
        _timerManager.Update();

        // Before its birth is announced the planner would march it off, still unseen.
        if (!_awaitsBirth)
            _goapManager.Update();

        _actionManager.Update();
        _animFsm.Update();
    }

    public void FrameMove_495()
    {
        CheckLifeTime();
        _targetManager.Update();
        _skillManager.Update();
        _attributeEffect.Logic(TsTime.deltaTime * StepsInSlowTier);
    }

    /// <summary>Empty here: scripts may put their own in its place.</summary>
    public void FrameMove_990() { }

    public void CheckLifeTime()
    {
        // A skill object has nobody who would ask for its death, and clears away also behind the result. The toys stay there.
        var isSettled = _isReleased || (Unit is not null && (!IsAlive || Room.Current is { IsEnd: true }));
        if (_lifeTime < 0 || m_fSinceTimeLogic < _lifeTime || isSettled)
            return;

        HP = LeastHp;
        if (Player is null || Unit is null)
            OnDeath(DeathType.Suicide, -1, -1);
        else
            Player.RequestDestroyUnit(Unit, Player.PlayerId, Unit.UnitId, false, DeathType.Suicide, 0, 0);
    }

    public void OnCombatStart()
    {
        if (!Enabled)
            return;

        _goapManager.OnCombatStart();
        _sensorEye.OnCombatStart();
        _skillManager.OnCombatStart();
        _targetManager.OnCombatStart();
    }

    public void OnCombatEnd()
    {
        if (!Enabled)
            return;

        _goapManager.OnCombatEnd();
        _sensorEye.OnCombatEnd();
        _skillManager.OnCombatEnd();
        _targetManager.OnCombatEnd();
        if (_navGridAgent is { Enabled: true })
            _navGridAgent.OnCombatEnd();
    }
}
