namespace Engine;

/// <summary>
/// Moves its node over the ground without running into others. When the way asked for is not clear for the next few
/// steps, it tries a fan of directions to both sides, and takes the one that brings it farthest; it expects those
/// who walk to go on as they did. The step itself then ends before anybody, wherever he is going: so nobody ever overlaps.
/// It keeps to the side that it has chosen, and stands a moment before it turns to the other: so nobody trembles.
/// </summary>
public sealed class Walker : Component
{
    internal const float Gap = 0.05f; // metres between two bodies

    private const float LeastGap = 0.001f;
    private const int StepsAhead = 10, StepsToChangeSide = 8;
    private const int StepsToSqueeze = 15, StepsOfSqueezing = 30;
    private const float LeastProgress = 0.1f; // of the step asked for; less is none
    private const int SlightTurns = 2, RightAngle = 6, Turns = 7; // of 15 degrees; the last one follows a wall
    private const float LeastClearShare = 0.25f; // of the steps ahead; less is not worth turning for

    /// <summary>Cosine and sine of each turn.</summary>
    private static readonly Vector2[] Fan = MakeFan();

    private static readonly Neighbours Near = new();

    /// <summary>Nobody walks under or over anything, whatever its height.</summary>
    public float Height;

    private readonly Hindrance _hindrance;
    private int _side = 1; // to the right, so that two who meet pass each other
    private int _stepsSinceTurn = StepsToChangeSide;
    private int _heldUp; // steps in a row that got it nowhere
    private int _squeezing; // steps left in which the least gap will do

    public Walker() => _hindrance = new Outline(this) { Priority = 50 };

    /// <summary>It gives way to those with the same or a lower number.</summary>
    [Stored]
    public int Priority
    {
        get => _hindrance.Priority;
        set => _hindrance.Priority = value;
    }

    [Stored]
    public float Radius
    {
        get;
        set
        {
            field = value;
            _hindrance.Moved();
        }
    }

    /// <summary>Goes at once, never farther than asked, and never turns the node. With no way left it stays.</summary>
    public void Move(Vector3 offset)
    {
        var wish = PathGrid.Flat(offset);
        _hindrance.Step = Vector2.Zero;
        if (!IsRunning || !float.IsNormal(wish.LengthSquared()))
            return;

        var (position, grid) = (Node.Position, PathGrid.Active);
        var from = PathGrid.Flat(position);
        var step = grid is null || grid.Bears(from) ? Steer(from, wish, grid) : BackToGround(from, wish.Length(), grid);
        _hindrance.Step = step;
        NoteProgress(step.Length() / wish.Length());

        var to = from + step;
        var height = grid?.HeightAt(to) ?? float.NaN;
        Node.Position = new Vector3(to.X, float.IsNaN(height) ? position.Y : height, to.Y);
    }

    internal override void Entered()
    {
        _hindrance.Step = Vector2.Zero;
        _side = 1;
        _stepsSinceTurn = StepsToChangeSide;
        _heldUp = _squeezing = 0;
        Hindrance.All.Add(_hindrance);
    }

    internal override void Left() => Hindrance.All.Remove(_hindrance);

    /// <summary>A push or a teleport has put it where nobody can walk.</summary>
    private static Vector2 BackToGround(Vector2 from, float length, PathGrid grid)
    {
        var way = (grid.NearestThatBears(from) ?? from) - from;
        return way.Length() > length ? Vector2.Normalize(way) * length : way;
    }

    /// <summary>A push can leave it between two bodies where it fits, but not with the gap to both: it would never get out.</summary>
    private void NoteProgress(float shareOfWish)
    {
        _squeezing = Math.Max(_squeezing - 1, 0);
        _heldUp = shareOfWish < LeastProgress ? _heldUp + 1 : 0;
        if (_heldUp < StepsToSqueeze)
            return;

        _heldUp = 0;
        _squeezing = StepsOfSqueezing;
    }

    private Vector2 Steer(Vector2 from, Vector2 wish, PathGrid? grid)
    {
        var isSqueezing = _squeezing > 0;
        Near.Gather(_hindrance, from, MathF.Abs(Radius) + (isSqueezing ? LeastGap : Gap), StepsAhead * wish.Length(), isSqueezing);
        var best = Try(from, wish, 0, grid, toBeat: -1);
        var bestTurn = 0;
        for (var turn = 1; turn <= Turns && WorthOf(turn) > best.Worth; turn++)
        {
            if (Try(from, wish, _side * turn, grid, best.Worth) is var own && own.Worth > best.Worth)
                (best, bestTurn) = (own, _side * turn);

            // The other side has to be clearly better.
            var hasJustTurned = _stepsSinceTurn < StepsToChangeSide;
            if (turn > (hasJustTurned ? SlightTurns : RightAngle))
                continue;

            var other = Try(from, wish, -_side * turn, grid, best.Worth);
            if (other.Worth * (hasJustTurned ? 0.6f : 1) > best.Worth)
                (best, bestTurn) = (other, -_side * turn);
        }

        _stepsSinceTurn = bestTurn == 0 ? Math.Min(_stepsSinceTurn + 1, StepsToChangeSide) : 0;
        if (bestTurn != 0)
            _side = Math.Sign(bestTurn);
        else if (_stepsSinceTurn == StepsToChangeSide)
            _side = 1;

        return best.Step;
    }

    /// <summary>The step that a turn allows, and how much that direction is worth. Nothing, if it cannot be the best.</summary>
    private static (Vector2 Step, float Worth) Try(Vector2 from, Vector2 wish, int turn, PathGrid? grid, float toBeat)
    {
        var (cosine, sine) = (Fan[Math.Abs(turn)].X, Math.Sign(turn) * Fan[Math.Abs(turn)].Y);
        var step = new Vector2(wish.X * cosine + wish.Y * sine, wish.Y * cosine - wish.X * sine) * (1 + cosine) / 2;
        var (ahead, worth) = (Near.FreeOfSteps(step, StepsAhead), WorthOf(Math.Abs(turn)));
        if (ahead * worth <= toBeat || turn != 0 && ahead < LeastClearShare)
            return default;

        if (grid is not null && !grid.Bears(from + step))
            return default;

        var now = Near.FreeOfStep(step);
        if (now == 0 || now < 1 && grid is not null && !grid.Bears(from + now * step))
            return default;

        return (now * step, now * ahead * worth);
    }

    /// <summary>Of a turn with nothing in its way. Even a step to the side is better than standing.</summary>
    private static float WorthOf(int turn) => 0.25f + 0.75f * Fan[turn].X;

    private static Vector2[] MakeFan()
    {
        var fan = new Vector2[Turns + 1];
        for (var turn = 0; turn <= Turns; turn++)
            (fan[turn].Y, fan[turn].X) = SameMath.SinCos(MathF.PI / 2 * turn / RightAngle);

        return fan;
    }

    private sealed class Outline(Walker walker) : Hindrance(walker)
    {
        public override void Measure() => SetCircle(PathGrid.Flat(walker.Node.Position), walker.Radius);
    }
}
