namespace Meridel;

/// <summary>Plays every sound and all music.</summary>
public sealed partial class AudioManager : Component, IEveryFrame
{
    /// <summary>The engine's scene since the last load; "" before the first.</summary>
    public string lastSceneName = "";

    /// <summary>The ear is above the ground by so much of the camera's height, and by this offset.</summary>
    public float distanceScale = 0.3f, heigh = 2;

    /// <summary>For scripts. What limits a sound is the number in its own record.</summary>
    public int maxSimultaneously = 10;

    public static AudioManager? Instance { get; private set; }

    protected override void OnCreated()
    {
        Instance = this;
        GetCache();
    }

    protected override void OnStarted() => Node.KeepAcrossScenes();

    protected override void OnDestroyed()
    {
        _groups.Clear();
        if (Instance == this)
            Instance = null;
    }

    void IEveryFrame.EveryFrame()
    {
        Fade(Clock.RealDelta);
        DealStopAudioSource();
    }

    /// <summary>The object hears; it follows the camera over the ground.</summary>
    public void SetPosition(Vector3 zPosition) =>
        Node.LocalPosition = new Vector3(0, zPosition.Y * distanceScale + heigh, zPosition.Z);

    /// <summary>2D sounds end with the scene. Music plays on while the lobby or the login screen is left.</summary>
    public void OnStartLoadScene()
    {
        AudioSourceManager.Instance?.ReleasePool();
        foreach (var group in _groups)
        {
            foreach (var play in group.Plays)
                play.IsCounted = false;
        }

        AudioPoolOptimizer.Clear();
        if (BGMusicManager.Instance is not { } music)
            return;

        music.OnStartLoadScene();
        if (lastSceneName is not ("City_Scene" or "Login_Scene"))
            music.Release();
    }

    public void OnFinishLoadScene()
    {
        lastSceneName = Scenes.ActiveName;
        BGMusicManager.Instance?.OnFinishLoadScene();
    }
}
