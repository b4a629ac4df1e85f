/*
 * Loads the lobby behind the loading screen: shared bundles and the engine scene first, then the
 * script's panels, then the lobby's own. Each step waits for the one before, and a failure throws
 * out of Load. UnLoad drops the panel root before the base class empties the pools.
 */
using System.Collections;

namespace Meridel;

/// <summary>The lobby.</summary>
public sealed class CityScene : Scene
{
    public const string CITY_SCENE_NAME = "City_Scene";
    public const string CITY_PRE_LOAD_SCRIPT_NAME = "Game.UI.CitySceneUIPrefabLoad";
    public const string CITY_PRE_LOAD_FUNCTION_NAME = "StartLoad";

    /// <summary>The root of the lobby's panels; none while it is not shown.</summary>
    public Node? UICityScene;

    public override IEnumerator Load()
    {
        yield return ShowLoadingScreen();
        OnLoadStart();
        OnLoadProgress(0.05f);
        yield return null;

        // After OnLoadStart, which has the scene being left unloaded.
        InitRoom();
        OnLoadProgress(0.1f);
        yield return null;

        ResourceBundleManager.Instance.PreLoadBundle();
        // The constructor already requests the bundle, so it can load while the shared ones are
        // awaited; leaving the block lets go of it.
        using (var city = new SceneBundle(CITY_SCENE_NAME))
        {
            yield return ResourceBundleManager.Instance.PreLoadCompleteBundle(0.1f, 0.6f);
            yield return OnLoadProgressAndWaitReached(0.7f);
            yield return city.Open();
            yield return city.Show(from: 0.85f, stride: 0.1f, done: 0.95f);
        }

        yield return PreLoadPanels(CITY_PRE_LOAD_SCRIPT_NAME, CITY_PRE_LOAD_FUNCTION_NAME);

        if (Repo.IsUI)
            Repo.LogWarning("Build UICityScene");

        // Both builds start here and run side by side. If the load is called off, disposal sends a
        // late arrival back to its pool.
        using (var panels = new AwaitedObject(NewPool.UI!, "City/UICityScene"))
        using (var veil = new AwaitedObject(NewPool.UI!, "City/UIBlurCanvas"))
        {
            yield return panels;
            if (Repo.IsUI)
                Repo.LogWarning("Build UICityScene loadUIComplete");

            yield return veil;
            if (panels.Node is null || veil.Node is null)
                throw new InvalidDataException("City not loaded: its panels cannot be built");

            UICityScene = panels.Node;
        }

        yield return OnLoadProgressAndWaitReached(1);
        OnLoadFinish();
        ApplicationStatus.ClientState = ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_IN_LOBBY;
        yield return TidyUp();

        // The loading screen has been told of the end by now, but Load itself lasts until the
        // client's data is ready.
        while (UIPrefabLoad.WaitInitClientData)
            yield return null;
    }

    public override void UnLoad()
    {
        UICityScene = null;
        base.UnLoad();
    }
}
