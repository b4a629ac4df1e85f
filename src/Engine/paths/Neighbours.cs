namespace Engine;

/// <summary>
/// Those around the walker that moves. In a crowd he tries a dozen directions against a dozen others, so the round ones
/// lie in flat arrays, and several are tested at once.
/// </summary>
internal sealed class Neighbours
{
    private readonly List<Hindrance> _boxes = [];

    // From each circle to the walker, the square of both radii together, and its last step. Zeros fill the last block.
    private float[] _wayX = [], _wayZ = [], _reachSquared = [], _stepX = [], _stepZ = [];
    private int _count;
    private Vector2 _from;
    private float _radius;
    private bool _isSqueezing;

    /// <summary>Looks around a walker of that radius, as far as so many metres beyond it.</summary>
    /// <param name="isSqueezing">It may slide along the boxes that it is stuck in.</param>
    public void Gather(Hindrance walker, Vector2 from, float radius, float ahead, bool isSqueezing)
    {
        var (feet, reach) = (new Vector3(from.X, 0, from.Y), new Vector3(radius + ahead, 0, radius + ahead));
        var near = Hindrance.All.Touching(feet - reach, feet + reach);
        MakeRoom(near.Length + Vector<float>.Count);
        _from = from;
        _radius = radius;
        _isSqueezing = isSqueezing;
        _count = 0;
        _boxes.Clear();

        var priority = walker.Priority;
        foreach (var place in near)
        {
            var other = Hindrance.At(place);
            if (other == walker || other.Priority > priority)
                continue;

            if (other.IsBox)
                _boxes.Add(other);
            else
                AddCircle(other);
        }

        Vector<float>.Zero.CopyTo(_wayX, _count);
        Vector<float>.Zero.CopyTo(_wayZ, _count);
    }

    /// <summary>How much of a step, from 0 to 1, he can make before he touches one. Who touches already may go on out.</summary>
    public float FreeOfStep(Vector2 step) => FreeShare(step, steps: 1, theirPace: 0);

    /// <summary>The same for several steps, in which the others go on as they did.</summary>
    public float FreeOfSteps(Vector2 step, int steps) => FreeShare(step, steps, theirPace: 1);

    private float FreeShare(Vector2 step, float steps, float theirPace)
    {
        var free = Vector<float>.One;
        for (var i = 0; i < _count; i += Vector<float>.Count)
        {
            var moveX = steps * (new Vector<float>(step.X) - theirPace * new Vector<float>(_stepX, i));
            var moveZ = steps * (new Vector<float>(step.Y) - theirPace * new Vector<float>(_stepZ, i));
            var (wayX, wayZ) = (new Vector<float>(_wayX, i), new Vector<float>(_wayZ, i));

            // Where the line of the move enters the circle.
            var towards = -(wayX * moveX + wayZ * moveZ);
            var length = moveX * moveX + moveZ * moveZ;
            var distance = wayX * wayX + wayZ * wayZ;
            var root = towards * towards - length * (distance - new Vector<float>(_reachSquared, i));
            var enters = Vector.GreaterThan(towards, Vector<float>.Zero) & Vector.GreaterThan(root, Vector<float>.Zero)
                & Vector.GreaterThan(towards * towards, Hindrance.Grazing * Hindrance.Grazing * length * distance);
            free = Vector.ConditionalSelect(enters, Vector.MinNative(free, (towards - Vector.SquareRoot(root)) / length), free);
        }

        var least = 1f;
        for (var lane = 0; lane < Vector<float>.Count; lane++)
            least = float.MinNative(least, free[lane]);

        foreach (var box in _boxes)
            least = float.MinNative(least, box.FreeOfBox(_from, _radius, steps * step, _isSqueezing));

        return float.MaxNative(least, 0);
    }

    private void AddCircle(Hindrance circle)
    {
        var (way, reach, step) = (_from - circle.Center, circle.Radius + _radius, circle.Step);
        _wayX[_count] = way.X;
        _wayZ[_count] = way.Y;
        _reachSquared[_count] = reach * reach;
        _stepX[_count] = step.X;
        _stepZ[_count++] = step.Y;
    }

    private void MakeRoom(int count)
    {
        if (count <= _wayX.Length)
            return;

        _wayX = new float[2 * count];
        _wayZ = new float[2 * count];
        _reachSquared = new float[2 * count];
        _stepX = new float[2 * count];
        _stepZ = new float[2 * count];
    }
}
