using System.Collections;

namespace Meridel;

/// <summary>
/// The start-up screen that is up while the modules run, as the host moves its bar. Each screen has
/// a scale of its own.
/// </summary>
[NoOverrides]
internal sealed class LuaLoadScreen
{
    private readonly float _from, _length, _last, _end;
    private readonly Func<float, IEnumerator?> _moveAndWait;
    private readonly Action<float> _move;

    private LuaLoadScreen(float from, float length, float last, float end, Func<float, IEnumerator?> moveAndWait, Action<float> move)
    {
        _from = from;
        _length = length;
        _last = last;
        _end = end;
        _moveAndWait = moveAndWait;
        _move = move;
    }

    /// <summary>Set by the resource loader: the screen that is up, null for none and once all data are loaded.</summary>
    public static Func<LuaLoadScreen?> Current { get; set; } = () => null;

    /// <summary>The extraction screen counts to 1 and needs a frame to draw.</summary>
    public static LuaLoadScreen Extraction(Action<float> move) => new(0.7f, 0.2f, 0.95f, 1, share => { move(share); return null; }, move);

    /// <summary>The load screen counts to 100, and its bar is waited for.</summary>
    public static LuaLoadScreen Loading(Action<float> move, Func<float, IEnumerator> moveAndWait) =>
        new(28, 19, 47.5f, 48, moveAndWait, move);

    public IEnumerator? ShowShare(float share) => _moveAndWait(_from + _length * share);

    public IEnumerator? ShowModulesDone() => _moveAndWait(_last);

    public void ShowAllDone() => _move(_end);
}
