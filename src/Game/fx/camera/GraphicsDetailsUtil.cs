/*
 * Brings a quality level to the engine preset, the pools and the camera and scene effects, and
 * remembers it in the settings. At the start SetupGfxQualityAtStartup takes the stored level or,
 * without a usable one, lets AutoSetupGfxQuality ask the benchmark. A chosen level passes through
 * Switch, which sets the shared values by Use and then refreshes the pools and effects that exist;
 * the automatic way calls Use without that refresh. CurrentUsedQuality holds the level last given
 * to Use.
 */
using static Meridel.NewSpawnPool;

namespace Meridel;

/// <summary>How much the game draws: what the player chose, or what his graphics card can bear.</summary>
public static partial class GraphicsDetailsUtil
{
    private const string SK_GFX_QUALITY = "GameGfxQuality";

    // The engine's presets.
    private const string QN_HIGH = "Beautiful", QN_MIDDLE = "Good", QN_LOW = "Fast";

    /// <summary>
    /// From a preset's name to its index in Quality.Names. While it is empty it counts as not read,
    /// and the next lookup fills it.
    /// </summary>
    private static readonly Dictionary<string, int> m_EngineQualityNames2Level = [];

    /// <summary>
    /// The order and the numbers matter: levels are compared by size, QualityFor counts down
    /// through them, and the settings store the number. A level put in between would change the
    /// meaning of stored values.
    /// </summary>
    public enum EQuality { Invalid = -1, Low, Medium, High, VeryHigh, Ultra }

    public enum EEngineGfxQuality { Low, Middle, High }

    public static EQuality CurrentUsedQuality { get; private set; } = EQuality.Invalid;

    public static void SetupGfxQualityAtStartup()
    {
        // The number is checked before use, since a cast to an enum accepts any integer. Invalid
        // and anything beyond Ultra lead to the automatic choice.
        var stored = (EQuality)Settings.Get(SK_GFX_QUALITY, (int)EQuality.Invalid);
        if (stored is >= EQuality.Low and <= EQuality.Ultra)
            SetupGfxQuality(stored, bSaveChange: false);
        else
            AutoSetupGfxQuality();
    }

    /// <summary>Changes what is shown at once.</summary>
    public static void SetupGfxQuality(EQuality eQuality, bool bSaveChange)
    {
        if (eQuality < EQuality.Low)
        {
            Repo.LogError("Gfx quality is invalid!");
            return;
        }

        // VeryHigh and Ultra take the same way as High, so CurrentUsedQuality reads High after
        // either of them.
        var isChanged = eQuality switch
        {
            EQuality.Low => SetupGfxQualityToLow(),
            EQuality.Medium => SetupGfxQualityToMedium(),
            _ => SetupGfxQualityToHigh(),
        };
        if (isChanged && bSaveChange)
            Settings.Set(SK_GFX_QUALITY, (int)eQuality);
    }

    /// <summary>Chooses for the player. The scene that is shown keeps its effects until the next one.</summary>
    public static void AutoSetupGfxQuality()
    {
        var quality = GetSuggestedQuality();
        var isRich = quality > EQuality.Low;
        Use(quality, isRich ? DeviceQuality.High : DeviceQuality.Low);
        SceneLook.Fog.On = isRich;

        // Whatever made the machine so slow may be gone at the next start.
        if (isRich)
            Settings.Set(SK_GFX_QUALITY, (int)quality);
    }

    // False when it is in use already.
    public static bool SetupGfxQualityToHigh() => Switch(EQuality.High, DeviceQuality.High);
    public static bool SetupGfxQualityToMedium() => Switch(EQuality.Medium, DeviceQuality.Medium);
    public static bool SetupGfxQualityToLow() => Switch(EQuality.Low, DeviceQuality.Low);

    /// <summary>For scripts that have shaders of several qualities.</summary>
    public static void SetShaderQuality(EQuality cQuality) { }

    public static void EnableShaderKeyword(string strKeyword) => Shader.SetGlobal(strKeyword, on: true);
    public static void DisableShaderKeyword(string strKeyword) => Shader.SetGlobal(strKeyword, on: false);

    public static void ReadEngineGfxQualitySettings()
    {
        for (var i = 0; i < Quality.Names.Count; i++)
            m_EngineQualityNames2Level[Quality.Names[i]] = i;
    }

    /// <summary>
    /// Five levels share three presets: High, VeryHigh and Ultra use the top one, while Invalid
    /// falls to the lowest together with Low.
    /// </summary>
    public static EEngineGfxQuality GetEngineGfxQuality(EQuality eQuality) => eQuality switch
    {
        > EQuality.Medium => EEngineGfxQuality.High,
        EQuality.Medium => EEngineGfxQuality.Middle,
        _ => EEngineGfxQuality.Low,
    };

    /// <summary>-1 when the project has no preset of that name.</summary>
    public static int GetEngineQualityLevelByGfxQuality(EEngineGfxQuality eQuality)
    {
        if (m_EngineQualityNames2Level.Count == 0)
            ReadEngineGfxQualitySettings();

        var name = eQuality switch
        {
            EEngineGfxQuality.High => QN_HIGH,
            EEngineGfxQuality.Middle => QN_MIDDLE,
            _ => QN_LOW,
        };
        return m_EngineQualityNames2Level.GetValueOrDefault(name, -1);
    }

    public static void SetEngineGfxQualitySettingLevel(EQuality eQuality) =>
        SetEngineGfxQualitySettingLevel(GetEngineGfxQuality(eQuality));

    public static void SetEngineGfxQualitySettingLevel(EEngineGfxQuality eQuality)
    {
        // A missing preset comes back as -1 and fails the pattern, so Quality.Level keeps its
        // value and only the error is logged.
        if (GetEngineQualityLevelByGfxQuality(eQuality) is >= 0 and var level)
            Quality.Level = level;
        else
            Repo.LogError($"Engine quality {eQuality} not set: project.json has no preset for it");

        // This is done on phones whether or not a preset was found.
        if (App.Platform is Platform.Android or Platform.Ios)
            Quality.VSync = 2;
    }

    private static bool Switch(EQuality quality, DeviceQuality effects)
    {
        // Returning here spares the refresh of all pools and effects, and the false tells
        // SetupGfxQuality that nothing changed.
        if (quality == CurrentUsedQuality)
            return false;

        // Use has to come first, because it sets the two EffectToggle values that are handed on
        // below.
        Use(quality, effects);
        NewPool.ApplyGfxQualityToAllPool();
        CameraEffectSwitch.Instance?.ToggleEffectSwitch(CameraEffectSwitch.EffectToggle);
        SceneEffectSwitch.Instance?.ToggleEffectSwitch(SceneEffectSwitch.EffectToggle);
        NewPool.ClearAllDeactiveObjectsInPool();
        return true;
    }

    /// <summary>
    /// Both effect toggles get the same value, on from Medium upwards. The level picks the engine
    /// preset, while effects goes to the pools as a number.
    /// </summary>
    private static void Use(EQuality quality, DeviceQuality effects)
    {
        CurrentUsedQuality = quality;
        SetShaderQuality(quality);
        CameraEffectSwitch.EffectToggle = SceneEffectSwitch.EffectToggle = quality > EQuality.Low;
        NewPool.Quality = (int)effects;
        SetEngineGfxQualitySettingLevel(quality);
    }
}
