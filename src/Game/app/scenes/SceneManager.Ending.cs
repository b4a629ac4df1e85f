namespace Meridel;

// The end of a load is not broken off: a scene that one of its listeners asks for comes right after it.
public sealed partial class SceneManager
{
    private int _endings; // steps of an end that run, one inside the other
    private SceneType? _next;

    internal Ending BeginEnding()
    {
        _endings++;
        return new Ending(this);
    }

    private void LeaveEnding()
    {
        if (--_endings > 0 || _next is not { } next)
            return;

        _next = null;
        LoadScene(next);
    }

    internal readonly struct Ending(SceneManager scenes) : IDisposable
    {
        public void Dispose() => scenes.LeaveEnding();
    }
}
