namespace Engine;

/// <summary>What a fixed step moves before the logic: clip players and state animators.</summary>
internal interface IMotion
{
    void Advance(float seconds);

    /// <summary>Raises the events of the step, when all others have advanced too.</summary>
    void Finish();
}

/// <summary>What the world calls of this folder in each frame.</summary>
internal static class MotionLoop
{
    private static readonly Phase<IMotion> Advances = new(1 << 8, static m => m.Advance(_seconds));
    private static readonly Phase<IMotion> Finishes = new(1 << 9, static m => m.Finish());
    private static readonly List<Tween> Playing = [];
    private static readonly List<ClipMixer> Unposed = [];
    private static float _seconds;

    public static void Add(Component motion)
    {
        Advances.Offer(motion);
        Finishes.Offer(motion);
    }

    public static void Add(Tween tween)
    {
        if (tween.IsListed)
            return;

        tween.IsListed = true;
        Playing.Add(tween);
    }

    /// <summary>Fixed step: clip players and state animators advance and raise their clips' events.</summary>
    public static void Step(float seconds)
    {
        _seconds = seconds;
        Unposed.Clear();
        Advances.Run();
        Finishes.Run();
    }

    public static void PoseBeforeDrawing(ClipMixer mixer) => Unposed.Add(mixer);

    /// <summary>What began to play since the last step is not drawn in the pose that it had before.</summary>
    public static void PoseNew()
    {
        for (var i = 0; i < Unposed.Count; i++)
            Guard.Call(Unposed[i], static mixer => mixer.WritePose());

        Unposed.Clear();
    }

    /// <summary>In the order in which they began to play. What a tween starts waits for the next frame.</summary>
    public static void Tweens()
    {
        var (count, kept) = (Playing.Count, 0);
        for (var i = 0; i < count; i++)
        {
            var tween = Playing[i];
            if (tween.IsPlaying)
                tween.Frame();

            if (tween.IsPlaying)
                Playing[kept++] = tween;
            else
                tween.IsListed = false;
        }

        Playing.RemoveRange(kept, count - kept);
    }

    public static void Reset()
    {
        Step(0); // nobody runs any more, so the phases let go of all
        foreach (var tween in Playing)
            tween.IsListed = false;

        Playing.Clear();
    }
}
