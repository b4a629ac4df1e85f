namespace Meridel;

/// <summary>Parameters of the module "Game.Config.GameParam". A key that is missing leaves the value that stands here.</summary>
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

    public static void Load()
    {
        if (LuaScript.Acquire("Game.Config.GameParam") is not { } script)
            return;

        Read(script, "Stage.SearchTargetInter", ref StageSearchTargetInterval);
        Read(script, "BattleReport.BattleReportMaxCount", ref BattleReportMaxCount);
        Read(script, "AttributeCalc.C1", ref AttributeCalcC1);
        Read(script, "AttributeCalc.C2", ref AttributeCalcC2);
        script.Get("AttributeCalc.Difficulty", AttributeCalcDifficulty);
        Read(script, "FpsManager.FpsBenchmarkValue", ref FpsManager_FpsBenchmarkValue);
        Read(script, "FpsManager.FpsBenchmarkTime", ref FpsManager_FpsBenchmarkTime);
        Read(script, "FpsManager.FpsBenchmarkLowFramerateRate", ref FpsManager_FpsBenchmarkLowFramerateRate);
        Read(script, "FpsManager.GfxQualitySettingTipsMaxTimeOneDay", ref FpsManager_GfxQualitySettingTipsMaxTimeOneDay);
        Read(script, "NetManager.MaxAllowDelay", ref MaxAllowDelay);
        Read(script, "NetManager.KeyFrameInterval", ref KeyFrameInterval);
        Read(script, "NetManager.SyncUnitDamageData", ref SyncUnitDamageData);
        Read(script, "NetManager.SyncUnitDamageHp", ref SyncUnitDamageHp);
        ReadHitEffectLimits(script);
        LuaScript.Release(script);
    }

    /// <summary>The most copies of an effect that a unit shows at once. An entry without name or number is passed over.</summary>
    private static void ReadHitEffectLimits(LuaScript script)
    {
        script.Get("HitEffectLimit.Count", out int count, 0);
        for (var i = 1; i <= count; i++)
        {
            var limit = $"HitEffectLimit.Limit_{i}";
            var hasName = script.Get($"{limit}.Name", out string? name, "") && !string.IsNullOrEmpty(name);
            if (script.Get($"{limit}.Count", out int most, 0) && hasName)
                ParticleManager.InitAddLimit(name!, (byte)most);
        }
    }

    private static void Read(LuaScript script, string name, ref float value) => script.Get(name, out value, value);
    private static void Read(LuaScript script, string name, ref int value) => script.Get(name, out value, value);
}
