/*
 * Lists the steps that the other half of the class runs at each stage of the program's life, in
 * array order. Startup, extraction and loading each have a list, and Shutdown runs the end lists
 * that match the stages reached. Always and Tiers are read in the fixed steps and are therefore
 * built once and kept. Tier lengths are multiples of a step of about 33 ms: 6 steps make 198 and
 * 30 make 990. The slowest tier must stay last, since BeginBeat rounds the step counter up to a
 * multiple of its length, and 30 is also a multiple of 6 and 15.
 */
namespace Meridel;

// Who depends on whom decides these orders. The end is not the start turned round.
public static partial class GlobalManager
{
    /// <summary>
    /// A step that throws is logged and the following ones still run.
    /// </summary>
    internal static Action[] AtStart =>
    [
        LogManager.Startup,
        Deployment.Read,
        GraphicsDetailsUtil.SetupGfxQualityAtStartup,
        ApplicationStatus.ApplicationStartUp,
        Language.ReadLanguageSetting,
        ResourceCheckManager.Instance.Check,
        ResourceFontManager.Instance.StartUp,
    ];

    /// <summary>
    /// The first step that throws ends the list and the exception goes on to the caller, so
    /// extraction does not count as complete and the steps in Always stay off.
    /// </summary>
    internal static Action[] AfterExtraction =>
    [
        PatchList.Instance.Initialize,
        NetworkManager.Instance.Startup,
        NewObjectPoolManager.Instance.Startup,
        NewPool.Startup,
    ];

    /// <summary>
    /// Scripts are reloaded before the game script is started. EventSystem.Startup creates the
    /// table of callbacks, so a step that subscribes to events belongs after it. As with
    /// extraction, one failure ends the list.
    /// </summary>
    internal static Action[] AfterLoading =>
    [
        LuaScript.ReloadAll,
        StartGameScript,
        ResourceBundleManager.Instance.Startup,
        LanguageInternal.ReleaseData,
        ResourceCountryIsoCodeManager.Instance.StartUp,
        ApplicationStatus.StartUp,
        UIHUDManager.Instance.Startup,
        GameCfg.Load,
        AttributePool.Instance.Startup,
        InputManager.Instance.Startup,
        CameraManager.Instance.Startup,
        EventSystem.Instance.Startup,
        AgentManager.Instance.Startup,
        AndroidEvent.Instance.Startup,
        ParticleManager.Startup,
        LanguageChangeClass.Instance.StartUp,
        PathfindingPoolHandler.StartUp,
        FpsManager.Instance.LoadCfgData,
    ];

    /// <summary>Before every fixed step, once the resources are extracted.</summary>
    internal static Action[] Always => field ??=
    [
        NetworkManager.Instance.Update,
        ApplicationStatus.Update,
    ];

    /// <summary>
    /// Every so many fixed steps, once all is loaded. In each tier the room and the units have their turn
    /// before the others.
    /// </summary>
    internal static (FPS_INTERVAL Interval, int Steps, Action[] Others)[] Tiers => field ??=
    [
        (FPS_INTERVAL.FPS_INTERVAL_30, 1, []),
        (FPS_INTERVAL.FPS_INTERVAL_198, 6, []),
        (FPS_INTERVAL.FPS_INTERVAL_495, 15,
        [
            RecPlay.Instance.Update,
            DeathAgentMng.Update,
            AgentManager.Instance.Update,
            NewPool.Update,
        ]),
        (FPS_INTERVAL.FPS_INTERVAL_990, 30,
        [
            SceneManager.Instance.Update,
            LuaScript.StepCollectGarbage,
        ]),
    ];

    /// <summary>
    /// Runs only if loading was completed. The network manager is shut down here and again in the
    /// next list, so its Shutdown has to bear a second call.
    /// </summary>
    internal static Action[] EndOfLoaded =>
    [
        UIHUDManager.Instance.Shutdown,
        AttributePool.Instance.Shutdown,
        InputManager.Instance.Shutdown,
        CameraManager.Instance.Shutdown,
        EventSystem.Instance.Shutdown,
        NetworkManager.Instance.Shutdown,
        AndroidEvent.Instance.Shutdown,
        ParticleManager.ShutDown,
        DeathAgentMng.Shutdown,
        AgentManager.Instance.Shutdown,
        NewPool.Shutdown,
        ResourceShaderManager.Instance.Release,
        PathfindingPoolHandler.ShutDown,
    ];

    internal static Action[] EndOfExtracted =>
    [
        NetworkManager.Instance.Shutdown,
        NewObjectPoolManager.Instance.Shutdown,
    ];

    /// <summary>
    /// Runs whatever stage was reached, so these steps must cope with a start that was never
    /// finished.
    /// </summary>
    internal static Action[] End =>
    [
        ResourceFontManager.Instance.ShutDown,
        ResourceBundleManager.Instance.Shutdown,
        ResourceCountryIsoCodeManager.Instance.ShutDown,
        LogManager.Shutdown,
        LuaScript.RemoveAll,
    ];
}
