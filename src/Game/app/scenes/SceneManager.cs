using Meridel.Loading;
using System.Collections;

namespace Meridel;

/// <summary>The one switch between login, city and battle.</summary>
public sealed class SceneManager
{
    private readonly Scene?[] _sceneList = [null, new LoginScene(), null, new CityScene(), new BattleScene()]; // by SceneType

    // A load that reports nothing for so long waits for something that never comes.
    private const float LongestSilence = 60;

    private Routine? _load; // into EnteringScene
    private float _silence; // seconds since its last report
    private int _loadProgress; // percent
    private bool _loadFinish;

    public static SceneManager Instance { get; } = new();

    public event Action? LoadSceneStartHandler;
    public event Action? LoadSceneEndHandler;

    /// <summary>None before the first one has loaded.</summary>
    public Scene? CurrentScene { get; set; }

    /// <summary>None between loads.</summary>
    public Scene? EnteringScene { get; set; }

    /// <summary>Of the last load that was started.</summary>
    public SceneType EnterSceneType { get; set; }

    /// <summary>Goes to the login screen or the city. A battle is entered by its room.</summary>
    public void GotoScene(SceneType eSceneType)
    {
        if (Repo.IsUI)
            Repo.LogWarning($"GotoScene {eSceneType}");

        if (eSceneType is < SceneType.Update or > SceneType.Battle)
            return;

        if (EnteringScene is not null && eSceneType != EnterSceneType)
            Repo.LogError("GotoScene Is Loading change!");
        else if (EnteringScene is not null && Repo.IsLog)
            Repo.Log("GotoScene Is Loading!");

        if (eSceneType == AndroidEvent.Instance.CurrentSceneType || eSceneType == SceneType.Battle)
            return;

        if (eSceneType == SceneType.City)
        {
            if (Room.Current is not null)
                Room.DestoryRoom();

            NetworkManager.Instance.SendMsg(MsgClientToLobby.IdRequestClinetData);
        }

        LoadScene(eSceneType);
    }

    /// <summary>Asks nothing. A load that is under way gives way to this one.</summary>
    public void LoadScene(SceneType sceneType)
    {
        if (Repo.IsUI)
            Repo.LogWarning($"LoadScene {sceneType}");

        if (sceneType is < SceneType.Update or > SceneType.Battle)
            return;

        CallOff();
        EnterSceneType = sceneType;
        AndroidEvent.Instance.CurrentSceneType = sceneType;
        LoadSceneStartHandler?.Invoke();
        if (_sceneList[(int)sceneType] is { } scene)
            Game.Instance!.Run(Enter(scene));
    }

    public void LoadLevel(string levelName) => Game.Instance!.Run(LoadSceneAsync(levelName));

    /// <summary>Shows an engine scene out of its bundle.</summary>
    public IEnumerator LoadSceneAsync(string levelName)
    {
        using var level = new SceneBundle(levelName);
        yield return level.Open();
        yield return level.Show(from: 0, stride: 1, done: 1);
    }

    /// <summary>The entering scene has become the current one.</summary>
    public void OnLoadSceneCompleted()
    {
        LoadSceneEndHandler?.Invoke();
        CurrentScene = EnteringScene;
        EnteringScene = null;
        if (Scenes.ActiveName is not ("City_Scene" or "Login_Scene" or ""))
            return;

        NetworkManager.Instance.DisconnectRoomServer();
        if (Room.Current is not null)
            Room.Destroy();
    }

    public void UnloadCurrentScene() => CurrentScene?.UnLoad();

    /// <summary>About once a second.</summary>
    internal void Update() => CurrentScene?.Update();

    public void SetLoadProgress(float progress)
    {
        _loadProgress = (int)(progress * 100);

        // When all is loaded, a battle still waits for the other players, as long as it takes.
        _silence = progress < 1 ? 0 : float.NegativeInfinity;
    }

    public int GetLoadProgress() => _loadProgress;
    public void SetLoadFinish(bool finish) => _loadFinish = finish;
    public bool GetLoadFinish() => _loadFinish;

    private IEnumerator Enter(Scene scene)
    {
        EnteringScene = scene;
        _silence = 0;
        var load = _load = Game.Instance!.Run(scene.Load());
        while (!load.IsDone && _silence <= LongestSilence)
        {
            yield return null;
            _silence += Math.Min(Clock.RealDelta, 1); // a machine that slept has not waited
        }

        if (EnteringScene != scene || load != _load)
            yield break;

        if (!load.IsDone)
            Repo.LogError($"Scene {EnterSceneType} not loaded: no progress for {LongestSilence} s after {_loadProgress} %");

        load.Stop();
        TellFailure();
    }

    // The loading screen stays up behind the dialog.
    private void TellFailure()
    {
        AndroidEvent.Instance.CurrentSceneType = SceneType.Loading;
    }

    private void CallOff()
    {
        if (EnteringScene is not { } scene)
            return;

        _load?.Stop();
        scene.OnLoadCalledOff();
        EnteringScene = null;
    }
}
