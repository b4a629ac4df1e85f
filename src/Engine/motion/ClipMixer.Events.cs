namespace Engine;

internal sealed partial class ClipMixer
{
    /// <summary>A step that runs through a clip more often than this has lost its meaning.</summary>
    private const int MostPasses = 10;

    /// <summary>Raises the events between the last step's two ends, in order of time, and once for each pass.</summary>
    private void RaiseEvents(ClipState run, IClipEvents? listener)
    {
        var (clip, life) = (run.Clip, run.Life);
        var (from, to) = run.Passed;
        if (from == to)
            return;

        // Backwards is forwards seen from the other end.
        var backwards = to < from;
        if (backwards)
            (from, to) = (clip.Length - from, clip.Length - to);

        var last = PassAt(clip, to);
        var first = Math.Max(PassAt(clip, from), last - MostPasses);
        for (var pass = first; pass <= last; pass++)
        {
            var time = pass == first ? from - pass * clip.Length : 0;
            var until = pass == last ? to - pass * clip.Length : float.PositiveInfinity;
            var raised = 0;
            while (clip.NextEvent(ref time, ref raised, until, backwards, out var next))
            {
                Tell(listener, next);

                // The listener may have stopped the clip, begun it anew or ended the player.
                if (run.Life != life)
                    return;
            }
        }
    }

    /// <summary>
    /// The pass with this time in it, its own start included. Compared with the very products that the stretches above are
    /// cut with: rounding must neither drop an event nor raise it twice.
    /// </summary>
    private static int PassAt(Clip clip, float time)
    {
        var pass = (int)MathF.Floor(time / clip.Length);
        if (time < pass * clip.Length)
            return pass - 1;

        return time >= (pass + 1) * clip.Length ? pass + 1 : pass;
    }

    private void Tell(IClipEvents? listener, ClipEvent happened)
    {
        if (listener is not null)
        {
            Tell(listener, happened.Name, happened.Argument);
            return;
        }

        var components = root.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is IClipEvents component)
                Tell(component, happened.Name, happened.Argument);
        }
    }

    private static void Tell(IClipEvents listener, string name, object? argument)
    {
        if (listener is EngineObject { IsDestroyed: true })
            return;

        try
        {
            listener.ClipEvent(name, argument);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e);
        }
    }
}
