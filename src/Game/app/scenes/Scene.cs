using System.Collections;

namespace Meridel;

/// <summary>A scene of the game and the way into it. The loading screen follows its events.</summary>
public abstract partial class Scene
{
    /// <summary>Preloads the scene's panels.</summary>
    protected LuaScript? _preLoadScript;
    /// <summary>Is told when the load begins and ends.</summary>
    protected LuaScript? _loadScript;

    public event Action? LoadStartHandler;
    /// <summary>From 0 to 1.</summary>
    public event Action<float>? LoadProgressHandler;
    /// <summary>Whether the bar shows what was last reported.</summary>
    public event Func<bool>? LoadProgressReachedHandler;
    public event Action? LoadFinishHandler;

    /// <summary>The steps of the load. One that throws ends it, and the player is told.</summary>
    public abstract IEnumerator Load();

    public virtual void UnLoad() => ResetRoom();

    /// <summary>About once a second while the scene is shown.</summary>
    public void Update() { }

    public void InitRoom() => NewPool.LoadSceneInit();

    /// <summary>Drops what the scene being left has gathered.</summary>
    public void ResetRoom()
    {
        ParticleManager.Release();
        AnimManager.ClearAnimClip();
        UIHUDManager.Instance.Release();
        NewPool.UnloadSceneRelease();
        UniqueString.Clear();
    }

    public void OnLoadStart()
    {
        SceneManager.Instance.UnloadCurrentScene();
        LoadStartHandler?.Invoke();
        AudioManager.Instance?.OnStartLoadScene();
        SceneManager.Instance.SetLoadFinish(false);
        _loadScript?.Action(ScriptFunctionName.Scene_OnLoadStart);
    }

    public void OnLoadProgress(float progress)
    {
        LoadProgressHandler?.Invoke(progress);
        SceneManager.Instance.SetLoadProgress(progress);
    }

    /// <summary>For steps that scripts also run outside of a load.</summary>
    internal static void Report(float progress) => SceneManager.Instance.EnteringScene?.OnLoadProgress(progress);

    /// <summary>Goes on once the bar has caught up.</summary>
    public IEnumerator OnLoadProgressAndWaitReached(float progress)
    {
        OnLoadProgress(progress);
        do
            yield return null;
        while (!OnProgressReached());
    }

    public bool OnProgressReached() => LoadProgressReachedHandler?.Invoke() ?? true;

    public void OnLoadFinish()
    {
        if (Repo.IsUI)
            Repo.LogWarning("GotoScene.OnLoadFinish");

        using var ending = SceneManager.Instance.BeginEnding();
        OnLoadFinishHandler();
        AudioManager.Instance?.OnFinishLoadScene();
        ResourceBundleManager.Instance.PostClearAssetsBundle();
        SceneManager.Instance.SetLoadFinish(true);
        LoadSceneCompleted();
        ReleaseScripts();
    }

    public void OnLoadFinishHandler() => LoadFinishHandler?.Invoke();

    public void LoadSceneCompleted() => SceneManager.Instance.OnLoadSceneCompleted();

    /// <summary>Another scene goes first: the loading screen and the scripts see an end.</summary>
    internal virtual void OnLoadCalledOff()
    {
        StopPreLoadingPanels();
        OnLoadFinishHandler();
        ReleaseScripts();
    }

    private void ReleaseScripts()
    {
        LuaScript.Release(_preLoadScript);
        _preLoadScript = null;

        var script = _loadScript;
        _loadScript = null;
        script?.Action(ScriptFunctionName.Scene_OnLoadFinish);
        LuaScript.Release(script);
    }
}
