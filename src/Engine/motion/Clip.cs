namespace Engine;

internal readonly record struct ClipEvent(float Time, string Name, object? Argument);

/// <summary>A recorded movement. Many players may share it.</summary>
public sealed partial class Clip : EngineObject
{
    private readonly List<ClipEvent> _events = [];

    /// <summary>Seconds, at least one frame.</summary>
    public float Length { get; }
    public float FrameRate { get; }
    public bool Loops { get; }

    internal bool HasEvents => _events.Count > 0;

    /// <summary>A time beyond the clip counts as its end, so that rounded frame numbers lose no event.</summary>
    public void AddEvent(float time, string name, object? argument) =>
        _events.Add(new ClipEvent(time > 0 ? Math.Min(time, Length) : 0, name, argument));

    public void ClearEvents() => _events.Clear();

    /// <summary>
    /// The next event of a pass. It is found by its time, because a listener may have replaced the list since the last one.
    /// </summary>
    /// <param name="time">Where the pass stands, counted in the direction of play; moves on to the event.</param>
    /// <param name="raised">How many events of exactly this time have been raised.</param>
    internal bool NextEvent(ref float time, ref int raised, float until, bool backwards, out ClipEvent next)
    {
        next = default;
        var found = until;
        var same = raised;
        foreach (var e in _events)
        {
            var at = backwards ? Length - e.Time : e.Time;
            if (at < time || at >= found || at == time && same-- > 0)
                continue;

            found = at;
            next = e;
        }

        if (found >= until)
            return false;

        raised = found == time ? raised + 1 : 1;
        time = found;
        return true;
    }
}
