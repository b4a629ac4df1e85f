namespace Meridel;

/// <summary>Starts, steps and ends the game. What it calls, and in which order, stands in the lists of the other file.</summary>
public static partial class GlobalManager
{
    private static bool _resourceExtractComplete, _resourceLoadComplete;
    private static float _settingsSavedAt;

    /// <summary>Fixed steps so far; those of a paused replay do not count.</summary>
    public static int CurFrameCount { get; private set; }

    /// <summary>From here on the tiers fall on the same steps in all games that begin now.</summary>
    internal static void BeginBeat()
    {
        var slowest = Tiers[^1].Steps;
        CurFrameCount += slowest - CurFrameCount % slowest;
    }

    public static void Startup()
    {
        if (Repo.IsInit)
            Repo.Log("Global Startup");

        Settings.Protect("LoginToken"); // whoever has it is signed in as this player
        RunEach(AtStart);
    }

    /// <summary>The packaged resources are in place and the scripts are read.</summary>
    public static void OnResourceExtractComplete()
    {
        if (Repo.IsLog)
            Repo.Log(ELogType.Init, "OnResourceExtractComplete");

        RunOrTell(AfterExtraction);
        _resourceExtractComplete = true;
    }

    /// <summary>All data are loaded. False when the game cannot go on.</summary>
    public static bool OnResourceLoadComplete()
    {
        if (Repo.IsLog)
            Repo.Log(ELogType.Init, "OnResourceLoadComplete");

        try
        {
            RunOrTell(AfterLoading);
            _resourceLoadComplete = true;
            return true;
        }
        catch (Exception e)
        {
            Repo.LogException(e);
            return false;
        }
    }

    /// <summary>Every frame.</summary>
    internal static void Update()
    {
        if (_resourceLoadComplete)
            AndroidEvent.Instance.Update();
    }

    /// <summary>After every frame.</summary>
    internal static void LateUpdate()
    {
        if (_resourceLoadComplete)
            ParticleManager.LateUpdate();

        RecordStore.SaveChanged(isLast: false);
        SaveSettings();
    }

    // A new account must outlive a crash. By real time, since a paused replay holds the steps.
    private static void SaveSettings()
    {
        if (Clock.RealNow - _settingsSavedAt < 1)
            return;

        _settingsSavedAt = Clock.RealNow;
        Settings.Save();
    }

    /// <summary>Before anything moves, the servers are heard. False when the battle has to wait for them.</summary>
    internal static bool BeginStep()
    {
        if (_resourceExtractComplete)
            RunEach(Always);

        return Room.MayStep();
    }

    /// <summary>Every fixed step.</summary>
    public static void FrameMove()
    {
        // A paused replay keeps its place.
        if (!(RecPlay.Instance.IsPlaying && TsTime.IsPause))
            CurFrameCount++;

        TsTime.Update();
        if (!_resourceLoadComplete)
            return;

        foreach (var tier in Tiers)
        {
            if (CurFrameCount % tier.Steps != 0)
                continue;

            Room.Update(tier.Interval);
            LGObjectManager.Update(tier.Interval);
            RunEach(tier.Others);
        }
    }

    public static void Shutdown()
    {
        if (_resourceLoadComplete)
            RunEach(EndOfLoaded);

        if (_resourceExtractComplete)
            RunEach(EndOfExtracted);

        RunEach(End);
    }

    /// <summary>Scripts run the game at double speed.</summary>
    public static void ChangeTimeScale() => Clock.Scale = 2;

    public static void ResumeTimeScale()
    {
        Clock.Scale = 1;
        TsTime.timeScale = 1;
    }

    /// <summary>When a step fails, the player is told before the way to the login screen ends.</summary>
    private static void RunOrTell(Action[] steps)
    {
        // One of the steps lets go of these texts.
        var (message, quit) = (LanguageInternal.String(BuiltInText.FilesDamaged), LanguageInternal.String(BuiltInText.Quit));
        try
        {
            foreach (var step in steps)
                step();
        }
        catch
        {
            ResourceUpdateDialogBox.ShowDialogBoxOK(message, quit, "PROMPT", QuitAfterFailure);
            throw;
        }
    }

    // One that fails does not take the others down.
    private static void RunEach(Action[] steps)
    {
        foreach (var step in steps)
        {
            try
            {
                step();
            }
            catch (Exception e)
            {
                Repo.LogException(e);
            }
        }
    }

    private static void StartGameScript() => LuaScript.Acquire("Game")?.Action("Startup");

    private static void QuitAfterFailure()
    {
        if (!ResourceBundleManager.Startuped)
            PathTool.ClearCache_RES();

        App.Quit();
    }
}
