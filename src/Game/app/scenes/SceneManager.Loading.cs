using System.Collections;

namespace Meridel;

// The way into a scene. It gives way to a newer one, and when it fails the player is told and goes elsewhere.
public sealed partial class SceneManager
{
    // A load that reports nothing for so long waits for something that never comes.
    private const float LongestSilence = 60;

    private Routine? _load; // into EnteringScene
    private float _silence; // seconds since its last report
    private int _loadProgress; // percent
    private bool _loadFinish;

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

        // While a replay plays, nothing reaches the lobby.
        if (RecPlay.Instance.IsPlaying)
            RecPlay.Instance.Stop();

        TellFailure();
    }

    // The loading screen stays up behind the dialog.
    private void TellFailure()
    {
        AndroidEvent.Instance.CurrentSceneType = SceneType.Loading;
        var isLogin = EnterSceneType == SceneType.Login;
        ResourceUpdateDialogBox.ShowDialogBoxOK(
            Language.String(20001), Language.String(isLogin ? 20003 : 20002), Language.String(20004), isLogin ? App.Quit : GoBack);
    }

    private void GoBack()
    {
        // A script may have gone elsewhere while the dialog was up.
        if (AndroidEvent.Instance.CurrentSceneType != SceneType.Loading)
            return;

        // Always one step back, so that no failure leads to itself.
        var toCity = EnterSceneType == SceneType.Battle && Client.Instance.GlobalId >= 0;
        CallOff();
        GotoScene(toCity ? SceneType.City : SceneType.Login);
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
