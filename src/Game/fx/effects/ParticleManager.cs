namespace Meridel;

/// <summary>
/// Shows the effects of units, projectiles and scripts. A request is built by the pool of effects, perhaps frames
/// later; the object then gets a player and a key, by which whoever asked can end it. After every frame each player
/// follows its owner and looks whether it is over. An ended one leaves the registry at once and a gap in the list,
/// since callbacks end and build effects while the list is walked.
/// </summary>
public static partial class ParticleManager
{
    private static readonly Dictionary<uint, ParticlePlayer> _playerArray = new(512);
    private static readonly List<(uint Key, ParticlePlayer Player)> _inOrder = new(512); // a gap's player has another key
    private static readonly ResCallBackHandle _onCreate = OnCreateParticle;

    private static uint _keyIndex;
    private static bool BDisableAll;
    private static Node? _debuggerObject;
    private static BattleStopwatch _stopwatch;

    /// <summary>Setting it ends all effects, whatever the value.</summary>
    public static bool DisableAll
    {
        get => BDisableAll;
        set
        {
            BDisableAll = value;
            for (int i = 0, count = _inOrder.Count; i < count; i++)
                At(i)?.IsDone = true;
        }
    }

    public static void Startup()
    {
        _keyIndex = 0;
        if (_debuggerObject.Exists())
            return;

        _debuggerObject = new Node(nameof(ParticleManagerDebugger));
        _debuggerObject.Add<ParticleManagerDebugger>();
        _debuggerObject.KeepAcrossScenes();
    }

    public static void Release()
    {
        RemoveAllElem();
        ClearHitEffectTotal();
    }

    public static void ShutDown() => Release();

    public static void BuildParticle(SParticleInfo info)
    {
        // The pool complains of an empty name, but does not answer.
        var isAnswered = NewPool.Particle is not null && !string.IsNullOrEmpty(info.ParticleObjName);
        NewPool.Particle?.BuildObj(info.ParticleObjName, _onCreate, info, info.Inipos, info.Quaterniondir);
        if (!isAnswered)
            Drop(info);
    }

    /// <summary>The pool's answer.</summary>
    public static void OnCreateParticle(EngineObject? prefabObj, object? paramObjs, LGObject? _In_LgObject)
    {
        if (paramObjs is not SParticleInfo info)
            return;

        var effect = prefabObj as Node;
        var key = _keyIndex + 1;
        var player = ParticlePlayer.Create();
        if (!player.CreateParticlePlayer(effect, info, key))
        {
            NewPool.Particle?.Release(effect);
            ParticlePlayer.Delete(player);
            Drop(info);
            return;
        }

        _keyIndex = key;
        _playerArray[key] = player;
        _inOrder.Add((key, player));
        effect!.Active = true;

        // The handler may also have ended it by its key.
        var isWanted = info.HCreateAfterFun?.Invoke(info.CreateFunParam, key) ?? true;
        if (isWanted)
            Find(key)?.Play();
        else
            RemoveElem(key);

        SParticleInfo.Delete(info);
    }

    public static void RemoveElem(uint idx) => Find(idx)?.IsDone = true;

    public static void StopParticle(uint idx, float timeDead)
    {
        Find(idx)?.DeadTime = timeDead;
        RemoveElem(idx);
    }

    /// <summary>The effect forgets its owner and stays where it is.</summary>
    public static void RemoveParentObj(uint keyIndex) => Find(keyIndex)?.RemoveParentObj();

    public static Node? ThisTransform(uint keyIndex) => Find(keyIndex)?.ThisTransform;

    public static void PlayDirectly(uint pid)
    {
        if (!BDisableAll)
            Find(pid)?.Play();
    }

    public static bool IsElemPlaying(uint idx) => Find(idx) is { IsDone: false };

    /// <summary>Takes all effects away without telling anybody.</summary>
    public static void RemoveAllElem()
    {
        foreach (var player in _playerArray.Values)
            player.ForceRemove();

        _playerArray.Clear();
        _inOrder.Clear();
    }

    /// <summary>The key names no effect any more.</summary>
    public static void SetInvalidKeIndex(uint key)
    {
        if (_playerArray.Remove(key, out var player))
            player._keyIndex = 0;
    }

    /// <summary>After every frame. Effects that are built meanwhile wait for the next one.</summary>
    internal static void LateUpdate()
    {
        var seconds = _stopwatch.Lap();
        var isPaused = BattleStopwatch.IsPaused;
        for (int i = 0, count = _inOrder.Count; i < count; i++)
            At(i)?.Step(seconds, isPaused);

        _inOrder.RemoveAll(static entry => entry.Player._keyIndex != entry.Key);
    }

    /// <summary>A unit or projectile goes back to its pool: its effects must not go along into its next life.</summary>
    internal static void OwnerLeaves(Node owner)
    {
        for (int i = 0, count = _inOrder.Count; i < count; i++)
        {
            if (At(i) is not { } player)
                continue;

            if (player._OwnerAirBullet?.Node == owner)
                player.OnParentBulletRelease(player._OwnerAirBullet);

            if (player._wholeOwner == owner)
                player.LoseOwner();
        }
    }

    private static ParticlePlayer? Find(uint key) => _playerArray.TryGetValue(key, out var player) ? player : null;

    // A callback may have emptied the list.
    private static ParticlePlayer? At(int index) =>
        index < _inOrder.Count && _inOrder[index] is var (key, player) && player._keyIndex == key ? player : null;

    private static void Drop(SParticleInfo info)
    {
        if (info.IsHitEffect)
            RemoveHitEffect(info.ParticleObjName, info._OwerUnitId);

        SParticleInfo.Delete(info);
    }
}
