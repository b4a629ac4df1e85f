namespace Meridel;

/// <summary>Moves its element to a target while it is enabled, and disables itself there.</summary>
public sealed class SpringPosition : Component, IEveryFrame
{
    public delegate void OnFinished();

    private const float Near = 5; // units from which it snaps to the target

    private float startTime;

    /// <summary>As seen from the element's anchors. A move in a given time starts from the second.</summary>
    public Vector3 target, initial;

    /// <summary>The move leaves this axis as it is.</summary>
    public bool ignoreXoffset, ignoreYoffset;

    /// <summary>Not used.</summary>
    public float strength = 0.001f;

    /// <summary>In a straight line within the time, in place of a fixed speed.</summary>
    public bool isLerp;
    public float time;

    /// <summary>Units a frame.</summary>
    public float moveSpeed = 20;

    public OnFinished? onFinished;

    /// <summary>Moves the element from where it is, at this speed in units a frame.</summary>
    public static SpringPosition Begin(Node go, Vector3 pos, float strength, float speed)
    {
        var spring = On(go);
        spring.target = pos;
        spring.strength = strength;
        spring.moveSpeed = speed;
        spring.isLerp = false;
        spring.Enabled = true;
        return spring;
    }

    public static SpringPosition BeginSmooth(Node go, Vector3 from, Vector3 to, bool isLerp, float time)
    {
        var spring = On(go);
        spring.initial = from;
        spring.startTime = Clock.Now;
        spring.target = to;
        spring.isLerp = isLerp;
        spring.time = time;
        spring.Enabled = true;
        return spring;
    }

    public static SpringPosition BeginLerp(Node go, Vector3 from, Vector3 to, float time)
    {
        SetAnchoredPosition(go, from, 0, 0);
        return BeginSmooth(go, from, to, true, time);
    }

    public static SpringPosition BeginFrom(Node go, Vector3 from, Vector3 to, float strength, float speed)
    {
        SetAnchoredPosition(go, from, 0, 0);
        return Begin(go, to, strength, speed);
    }

    /// <summary>Without both width and height the size stays.</summary>
    public static void SetAnchoredPosition(Node go, Vector3 pos, float width, float height)
    {
        if (go.Get<UiRect>() is not { } rect)
            return;

        if (width != 0 && height != 0)
            rect.Extra = new(width, height);

        go.Anchored = pos with { Z = 0 };
    }

    public void NotifyListeners() => onFinished?.Invoke();

    void IEveryFrame.EveryFrame() => Controller();

    /// <summary>One frame of the move.</summary>
    public void Controller()
    {
        var before = Node.Anchored;
        var end = target;
        if (ignoreXoffset)
            end.X = before.X;
        else if (ignoreYoffset)
            end.Y = before.Y;

        var place = isLerp ? Vector3.Lerp(initial, end, ShareOfTime()) : Towards(before, end);
        Node.Anchored = place;

        // Whether it is near was decided before this frame's move.
        var (x, y) = (MathF.Abs(target.X - before.X), MathF.Abs(target.Y - before.Y));
        if (ignoreXoffset && x <= Near)
            Finish(place with { X = target.X });
        else if (ignoreYoffset && y <= Near)
            Finish(place with { Y = target.Y });
        else if (x + y <= Near)
            Finish(target);
    }

    private static SpringPosition On(Node go) => go.Get<SpringPosition>() ?? go.Add<SpringPosition>();

    private float ShareOfTime()
    {
        if (startTime == 0)
            startTime = Clock.Now;

        return time > 0 ? Math.Clamp((Clock.Now - startTime) / time, 0, 1) : 1;
    }

    private Vector3 Towards(Vector3 from, Vector3 to)
    {
        var distance = Vector3.Distance(from, to);
        return distance <= moveSpeed ? to : from + (to - from) * (moveSpeed / distance);
    }

    private void Finish(Vector3 place)
    {
        Node.Anchored = place;
        Enabled = false; // first, since the listener may begin the next move
        NotifyListeners();
    }
}
