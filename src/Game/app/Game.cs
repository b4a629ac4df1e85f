namespace Meridel;

/// <summary>The one object that the engine drives. Hosts every routine that runs across frames.</summary>
public sealed class Game : Component, IFixedStep, IEveryFrame, IAfterFrame, IAppEvents
{
    private static int _id; // how many there have ever been

    /// <summary>None before it exists and after it is destroyed.</summary>
    public static Game? Instance { get; private set; }

    /// <summary>This is the first and only one.</summary>
    public bool IsValid { get; private set; }

    protected override void OnCreated()
    {
        _id++;
        if (_id == 1)
        {
            IsValid = true;
            Node.KeepAcrossScenes();
            Instance = this;
            World.MayStep = GlobalManager.BeginStep;
            return;
        }

        Repo.LogErrorFormat("Duplicate Game({0}).", _id);
        Node.Destroy();
    }

    protected override void OnStarted()
    {
        if (IsValid)
            GlobalManager.Startup();
    }

    public void EveryFrame()
    {
        FpsManager.Instance.Update();
        LuaTimer.Update();
        if (IsValid)
            GlobalManager.Update();
    }

    public void AfterFrame()
    {
        if (IsValid)
            GlobalManager.LateUpdate();
    }

    public void FixedStep()
    {
        if (!IsValid)
            return;

        ResourceBundleManager.Instance.Update();
        GlobalManager.FrameMove();
    }

    public void AppPaused(bool paused) => ApplicationStatus.OnApplicationPause(paused);

    public void AppFocused(bool focused) => ApplicationStatus.OnApplicationFocus(focused);

    protected override void OnDestroyed()
    {
        if (!IsValid)
            return;

        LuaTimer.ClearAll();
        GlobalManager.Shutdown();
        RecordStore.SaveChanged(isLast: true);
        StopRoutines();
        Instance = null;
        Repo.Release();
    }

    /// <summary>Called by the scripts when they are ready.</summary>
    public void complete()
    {
        if (Repo.IsLog)
            Repo.Log(ELogType.Init, "Lua Init Complete");
    }

    /// <summary>The replay store has this repeated.</summary>
    public void StartDownloadRecord() => REC_RecordData.Instance.StartDownloadRecord();
}
