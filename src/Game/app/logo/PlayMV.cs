using System.Collections;

namespace Meridel;

/// <summary>Leads from the logo to the start of the game; the first starts show the movie on the way.</summary>
public sealed class PlayMV : Component
{
    /// <summary>Lies in the package as it is: at the first start no bundle is open.</summary>
    internal const string MovieFile = "StartMovie/Movie.mp4";

    private const string ShownSetting = "startMovie", NextScene = "Update_Scene";

    private bool _hasStarted;

    /// <summary>How many starts show the movie.</summary>
    public int timesToPlay = 1;
    /// <summary>Seconds for which the logo stays.</summary>
    public float waitLogoTime;
    public Component? logoPanel;

    /// <summary>Only the first call counts: a second scene would bring a second game.</summary>
    public void StartToPlayMv()
    {
        if (_hasStarted)
            return;

        _hasStarted = true;
        var shown = Settings.Get(ShownSetting, 0);
        if (shown >= timesToPlay)
        {
            Run(GoOn());
            return;
        }

        // Saved at once: a game that is killed during the movie does not show it again.
        Settings.Set(ShownSetting, shown + 1);
        Settings.Save();
        Run(GoOnAfterMovie());
    }

    private static IEnumerator ShowMovie()
    {
        yield return Movie.Play(MovieFile);
    }

    private IEnumerator GoOn()
    {
        yield return Wait.Seconds(waitLogoTime);
        if (Repo.IsLog)
            Repo.Log(ELogType.Init, "Load " + NextScene);

        Scenes.Load(NextScene);
    }

    private IEnumerator GoOnAfterMovie()
    {
        yield return Wait.Seconds(waitLogoTime);
        yield return Run(ShowMovie()); // a routine of its own may fail alone
        yield return Wait.FrameEnd;
        Scenes.Load(NextScene);
    }
}
