using System.Collections;

namespace Meridel;

public sealed class LoginScene : Scene
{
    private const string SceneName = "Login_Scene";

    public override IEnumerator Load()
    {
        // After the start there is nothing to leave, and the start's own screen is still up.
        var left = SceneManager.Instance.CurrentScene;
        if (left is null)
            ResetRoom();
        else
            yield return ShowLoadingScreen();

        if (left is CityScene)
            OnLoginSceneLoadStart();
        else
            OnLoadStart();

        ApplicationStatus.ClientState = ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_LOGINING;
        AudioManager.Instance?.lastSceneName = SceneName;
        yield return SceneManager.Instance.LoadSceneAsync(SceneName);

        if (left is CityScene)
            OnLoginSceneLoadFinish();
        else
            OnLoadFinish();

        yield return Assets.ReleaseUnused();
    }

    /// <summary>When the city is left. Its caches stay: whoever signs in again comes back to it.</summary>
    public void OnLoginSceneLoadStart()
    {
        AudioManager.Instance?.OnStartLoadScene();
        SceneManager.Instance.SetLoadFinish(false);
    }

    public void OnLoginSceneLoadFinish()
    {
        using var ending = SceneManager.Instance.BeginEnding();
        OnLoadFinishHandler();
        ResourceBundleManager.Instance.PostClearAssetsBundle();
        SceneManager.Instance.SetLoadFinish(true);
        SceneManager.Instance.OnLoadSceneCompleted();
        AudioManager.Instance?.OnFinishLoadScene();
    }
}
