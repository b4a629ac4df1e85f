using static Meridel.NewSpawnPool;

namespace Meridel;

/// <summary>The spawn pools of the game, one for each kind of thing. There are none before the start and after the end.</summary>
public static class NewPool
{
    private const float CheckGap = 1; // seconds of game time
    private const float Lasting = 10000;

    private static NewSpawnPool[] _all = []; // in the order in which they are emptied
    private static NewSpawnPool[] _expiring = []; // the others keep their spares until the scene ends
    private static float outinfoTime;

    /// <summary>A DeviceQuality for the pools of effects; they follow it when told to.</summary>
    public static int Quality { get; set; }

    public static NewSpawnPool? UI { get; private set; }
    public static NewSpawnPool? UISprite { get; private set; }
    public static NewSpawnPool? UIEffect { get; private set; }
    public static NewSpawnPool? UIModel { get; private set; }
    public static NewSpawnPool? Particle { get; private set; }
    public static NewSpawnPool? Bullet { get; private set; }
    public static NewSpawnPool? Npc { get; private set; }
    public static NewSpawnPool? Player { get; private set; }
    public static NewSpawnPool? Buildings { get; private set; }
    public static NewSpawnPool? Camera { get; private set; }
    public static NewSpawnPool? SpdItem { get; private set; }
    public static NewSpawnPool? Audio { get; private set; }
    public static NewSpawnPool? AudioPrefab { get; private set; }
    public static NewSpawnPool? AudioData { get; private set; }
    public static NewSpawnPool? Skill { get; private set; }
    public static NewSpawnPool? Font { get; private set; }
    public static NewSpawnPool? HUD { get; private set; }
    public static NewSpawnPool? StageMap { get; private set; }

    public static void Startup()
    {
        // What is built now and then is made anew each time.
        UI = new("UI") { AssetPath = "AllPrefabs/UI/" };
        UISprite = new("UISprite");
        UIEffect = new("UIEffect") { AssetPath = "AllPrefabs/Effect/UI/", UsedQuality = Quality };
        UIModel = new("UIModel") { AssetPath = "AllPrefabs/UIArmy/" };
        Camera = new("Camera") { AssetPath = "AllPrefabs/Other/Camera/" };
        SpdItem = new("SpdItem") { AssetPath = "AllPrefabs/Item/" };
        Font = new("Font") { AssetPath = "SpritePackage/Font/" };

        // What a battle uses all the time is recycled.
        Particle = Recycling(PARTICLE_NAME, "AllPrefabs/Effect/", capacity: 15, quality: Quality, mayExpire: true);
        Bullet = Recycling(BULLET_NAME, "AllPrefabs/Other/Bullet/", capacity: 20);
        Npc = Recycling(NPC_NAME, "AllPrefabs/Army/", capacity: 15, staysActive: true);
        Buildings = Recycling(BUILD_NAME, "AllPrefabs/Building/", staysActive: true);
        Player = Recycling("Player", "AllPrefabs/Player/", spareLife: 1000);
        Audio = Recycling("Audio", "Audio/");
        AudioPrefab = Recycling("AudioPerfab", "Audio/AudioPrefab/", mayExpire: true);
        AudioData = Recycling("Others", "Others/AudioData/", spareLife: 1000, mayExpire: true);
        Skill = Recycling("Skill", "AllPrefabs/Other/Skill/");
        HUD = Recycling("HUD", "AllPrefabs/UI/Battle/HUD/", spareLife: 1000, loadAsync: false);
        StageMap = Recycling("StageMap", "Others/StageMap/", spareLife: 1000);
        Audio.UnloadLifeTime = 10;

        _all =
        [
            UI, UISprite, UIEffect, UIModel, Particle, Bullet, Npc, Player, Buildings,
            Camera, SpdItem, Audio, AudioPrefab, AudioData, Skill, Font, HUD, StageMap,
        ];
        _expiring = [Particle, Bullet, Npc, Buildings, AudioPrefab, AudioData];
        outinfoTime = Clock.Now;
    }

    public static void Shutdown()
    {
        DestroyContents();
        _all = _expiring = [];
        UI = UISprite = UIEffect = UIModel = Camera = SpdItem = Font = Particle = Bullet = null;
        Npc = Buildings = Player = Audio = AudioPrefab = AudioData = Skill = HUD = StageMap = null;
        AgentManager.Instance.Shutdown();
        ResourceBundleManager.Instance.ClearAssetsBundle();
    }

    /// <summary>A city or battle begins: the pools keep again what is released.</summary>
    public static void Init()
    {
        foreach (var pool in _all)
            pool.Init();

        outinfoTime = Clock.Now;
    }

    /// <summary>A scene ends: nothing of it is left for the next one.</summary>
    public static void Release()
    {
        DestroyContents();
        AgentManager.Instance.Release();
        ResourceBundleManager.Instance.ClearAssetsBundle();
        PathfindingPoolHandler.ClearPool();
        outinfoTime = Clock.Now;
    }

    public static void LoadSceneInit() => Init();

    public static void UnloadSceneRelease() => Release();

    /// <summary>Destroys instances that nobody has asked for in a long time.</summary>
    public static void Update()
    {
        if (Clock.Now - outinfoTime < CheckGap)
            return;

        outinfoTime = Clock.Now;
        foreach (var pool in _expiring)
            pool.CheckInvalid();
    }

    /// <summary>Effects of another quality are built anew.</summary>
    public static void ClearAllDeactiveObjectsInPool()
    {
        UIEffect?.ClearAllDeactiveObjectsInPool();
        Particle?.ClearAllDeactiveObjectsInPool();
    }

    public static void ApplyGfxQualityToAllPool()
    {
        UIEffect?.UsedQuality = Quality;
        Particle?.UsedQuality = Quality;
    }

    /// <summary>Warns of pools that have grown beyond what a battle should need.</summary>
    public static void OutPoolInfo()
    {
        Report(Particle, "Effect", mostSpares: 250);
        Report(Bullet, "Bullet", mostSpares: 100);
    }

    /// <param name="mayExpire">
    /// Of looks and sounds, for which no unit waits in a battle between people. Units and bullets must not: they would come a
    /// few frames late, and only in this player's game.
    /// </param>
    private static NewSpawnPool Recycling(string name, string folder, int capacity = 10, float spareLife = Lasting,
        bool loadAsync = true, bool staysActive = false, int quality = 0, bool mayExpire = false)
    {
        var pool = new NewSpawnPool(name)
        {
            AssetPath = folder,
            IsUsePool = true,
            Capacity = capacity,
            PreloadInstanceLifeTime = spareLife,
            LoadAsync = loadAsync,
            DisableGameObjectWhenRelease = !staysActive,
            UsedQuality = quality,
        };
        if (!mayExpire || !ResourceBundleManager.Instance.DynamicUnloadResource)
            pool.LifeTime = pool.UnloadLifeTime = Lasting;

        return pool;
    }

    private static void DestroyContents()
    {
        foreach (var pool in _all)
            pool.Destroy();

        LGObjectManager.Clear();
        Meridel.UISprite.Release(); // the bare name is the pool
        DeathAgentMng.Shutdown();
    }

    private static void Report(NewSpawnPool? pool, string kind, int mostSpares)
    {
        if (pool is not null && Repo.IsLog && (pool.ActiveCount > 100 || pool.PoolCount > mostSpares))
            Repo.LogWarning($"{kind} Pool{pool.PoolCount}, Act{pool.ActiveCount}");
    }
}
