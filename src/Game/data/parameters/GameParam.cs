namespace Meridel;

/// <summary>Parameters of the module "Game.Config.GameParam". A key that is missing gives the value that stands here.</summary>
public static class GameParam
{
    public static float StageSearchTargetInterval; // seconds between two looks for a target

    /// <summary>Most replays that are kept.</summary>
    public static int BattleReportMaxCount;

    public static float AttributeCalcC1, AttributeCalcC2;
    public static readonly List<float> AttributeCalcDifficulty = [];

    public static float FpsManager_FpsBenchmarkValue = 18;
    public static float FpsManager_FpsBenchmarkTime = 20; // seconds
    public static float FpsManager_FpsBenchmarkLowFramerateRate = 0.6f;
    public static int FpsManager_GfxQualitySettingTipsMaxTimeOneDay = 2;

    public static float MaxAllowDelay = 15; // seconds
    public static float KeyFrameInterval = 0.99f; // seconds
    public static int SyncUnitDamageData = 1;

    /// <summary>The damage in all that is worth a report to the server.</summary>
    public static int SyncUnitDamageHp = 800;

    /// <summary>Set by <c>ParticleManager</c>: the most copies of an effect that a unit shows at once.</summary>
    internal static Action<string, byte> AddHitEffectLimit = (_, _) => { };

    public static void Load()
    {
        if (LuaScript.Acquire("Game.Config.GameParam") is not { } script)
            return;

        script.Get("Stage.SearchTargetInter", out StageSearchTargetInterval, 0);
        script.Get("BattleReport.BattleReportMaxCount", out BattleReportMaxCount, 0);
        script.Get("AttributeCalc.C1", out AttributeCalcC1, 0);
        script.Get("AttributeCalc.C2", out AttributeCalcC2, 0);
        script.Get("AttributeCalc.Difficulty", AttributeCalcDifficulty);
        script.Get("FpsManager.FpsBenchmarkValue", out FpsManager_FpsBenchmarkValue, 18);
        script.Get("FpsManager.FpsBenchmarkTime", out FpsManager_FpsBenchmarkTime, 20);
        script.Get("FpsManager.FpsBenchmarkLowFramerateRate", out FpsManager_FpsBenchmarkLowFramerateRate, 0.6f);
        script.Get("FpsManager.GfxQualitySettingTipsMaxTimeOneDay", out FpsManager_GfxQualitySettingTipsMaxTimeOneDay, 2);
        script.Get("NetManager.MaxAllowDelay", out MaxAllowDelay, 15);
        script.Get("NetManager.KeyFrameInterval", out KeyFrameInterval, 0.99f);
        script.Get("NetManager.SyncUnitDamageData", out SyncUnitDamageData, 1);
        script.Get("NetManager.SyncUnitDamageHp", out SyncUnitDamageHp, 800);
        LoadHitEffectLimits(script);
        LuaScript.Release(script);
    }

    private static void LoadHitEffectLimits(LuaScript script)
    {
        script.Get("HitEffectLimit.Count", out int count, 0);
        for (var i = 1; i <= count; i++)
        {
            var limit = $"HitEffectLimit.Limit_{i}";
            var hasName = script.Get($"{limit}.Name", out string? name, "");
            if (script.Get($"{limit}.Count", out int most, 0) && hasName && !string.IsNullOrEmpty(name))
                AddHitEffectLimit(name, (byte)most);
        }
    }
}
