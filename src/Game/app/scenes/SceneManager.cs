using System.Collections;

namespace Meridel;

/// <summary>The one switch between login, city and battle.</summary>
public sealed partial class SceneManager
{
    private readonly Scene?[] _sceneList = [null, new LoginScene(), null, new CityScene(), new BattleScene()]; // by SceneType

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

        var isLoading = EnteringScene is not null && _load is { IsDone: false };
        if (isLoading && eSceneType != EnterSceneType)
            Repo.LogError("GotoScene Is Loading change!");
        else if (isLoading && Repo.IsLog)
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

        if (_endings > 0)
        {
            _next = sceneType;
            return;
        }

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
        using var ending = BeginEnding();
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
    public void Update() => CurrentScene?.Update();
}
