namespace Meridel;

/// <summary>The spawn pools of the game, one for each kind of thing.</summary>
public static class NewPool
{
    public static int Quality { get; set; }

    public static NewSpawnPool? UI => throw null!;
    public static NewSpawnPool? UISprite => throw null!;
    public static NewSpawnPool? UIEffect => throw null!;
    public static NewSpawnPool? UIModel => throw null!;
    public static NewSpawnPool? Particle => throw null!;
    public static NewSpawnPool? Bullet => throw null!;
    public static NewSpawnPool? Npc => throw null!;
    public static NewSpawnPool? Buildings => throw null!;
    public static NewSpawnPool? Player => throw null!;
    public static NewSpawnPool? Camera => throw null!;
    public static NewSpawnPool? SpdItem => throw null!;
    public static NewSpawnPool? Audio => throw null!;
    public static NewSpawnPool? AudioPrefab => throw null!;
    public static NewSpawnPool? AudioData => throw null!;
    public static NewSpawnPool? Skill => throw null!;
    public static NewSpawnPool? Font => throw null!;
    public static NewSpawnPool? HUD => throw null!;
    public static NewSpawnPool? StageMap => throw null!;

    public static void Startup() => throw null!;
    public static void Shutdown() => throw null!;
    public static void Init() => throw null!;
    public static void Release() => throw null!;
    public static void LoadSceneInit() => throw null!;
    public static void UnloadSceneRelease() => throw null!;
    public static void Update() => throw null!;
    public static void ClearAllDeactiveObjectsInPool() => throw null!;
    public static void ApplyGfxQualityToAllPool() => throw null!;
    public static void OutPoolInfo() => throw null!;
}
