namespace Engine;

public sealed partial class Emitter
{
    public EmitterShape Shape;
    /// <summary>Radius of the sphere, or of the cone at its narrow end.</summary>
    public float ShapeSize;
    /// <summary>How far the cone opens to each side.</summary>
    public float ShapeAngle;
    public float Life = 1, Speed, Size = 1;
    /// <summary>Random share of life, speed, size, angle.</summary>
    public Vector4 Spread;
    /// <summary>Acceleration downwards.</summary>
    public float Gravity;
    /// <summary>Brakes: in 1 / Drag seconds a particle loses two thirds of its speed.</summary>
    public float Drag;
    /// <summary>Degrees a second that the pictures turn.</summary>
    public float Spin;
    /// <summary>Particles stay where they are when the node moves on.</summary>
    public bool InWorld;

    private Particle[] _particles = [];
    private Box _box;       // around the middles of all
    private float _largest; // of the sizes since there was none
    private Vector3? _lastPlace; // of the node; a fast one spreads its particles over its way
    private uint _random;       // of its own: the game's random numbers must not depend on what is shown

    private void MoveParticles(float seconds)
    {
        var down = new Vector3(0, Gravity * seconds, 0);
        if (!InWorld && Gravity != 0)
            down = Vector3.Transform(down, Quaternion.Inverse(Node.Rotation));

        var fall = new Vector4(down, 0);
        var brake = new Vector4(new Vector3(MathF.Exp(-Drag * seconds)), 1);
        var (count, particles, box) = (Count, _particles, Box.Empty);
        for (var i = count - 1; i >= 0; i--)
        {
            ref var particle = ref particles[i];
            particle.Speed = particle.Speed * brake - fall;
            particle.State += particle.Speed * seconds;
            if (particle.Age >= particle.Life)
                particle = particles[--count]; // which has moved already
            else
                box.Add(particle.Place);
        }

        (Count, _box) = (count, box);
    }

    private void TurnParticles(float seconds)
    {
        if (Spin == 0)
            return;

        var turn = Matrix3x2.CreateRotation(float.DegreesToRadians(Spin * seconds));
        foreach (ref var particle in _particles.AsSpan(0, Count))
            particle.Turn = Vector2.TransformNormal(particle.Turn, turn);
    }

    /// <param name="ago">Share of the frame since its birth.</param>
    private void AddParticle(float ago)
    {
        // When the world is full, each emitter still gets one: an effect grows thin, but tells what it has to.
        if (Count >= Cap || (_room <= 0 && Count > 0))
            return;

        _room--;
        if (Count == _particles.Length)
            Array.Resize(ref _particles, Math.Min(Math.Max(16, Count * 2), Cap));

        var (place, way) = Start();
        var (sin, cos) = MathF.SinCos(Spread.W * MathF.PI * (NextRandom() * 2 - 1));
        var size = Size * Vary(Spread.Z);
        way *= Speed * Vary(Spread.Y);
        if (InWorld)
        {
            place = Node.ToWorld(place) + (_lastPlace - Node.Position).GetValueOrDefault() * ago;
            way = Vector3.Transform(way, Node.Rotation);
            size *= Node.WorldScale.X;
        }

        _largest = Count == 0 ? size : MathF.Max(_largest, size);
        _box.Add(place);
        _particles[Count++] = new()
        {
            State = new(place, 0),
            Speed = new(way, 1),
            Life = MathF.Max(Life * Vary(Spread.X), 0.001f),
            Size = size,
            Turn = new(cos, sin),
        };
    }

    private (Vector3 Place, Vector3 Way) Start()
    {
        if (Shape == EmitterShape.Point)
            return (default, Vector3.UnitZ);

        var (sin, cos) = MathF.SinCos(NextRandom() * MathF.Tau);
        if (Shape == EmitterShape.Sphere)
        {
            var z = NextRandom() * 2 - 1;
            var flat = MathF.Sqrt(1 - z * z);
            var way = new Vector3(cos * flat, sin * flat, z);
            return (way * (ShapeSize * MathF.Cbrt(NextRandom())), way);
        }

        // The farther out it starts, the more it leans outwards.
        var share = MathF.Sqrt(NextRandom());
        var (lean, straight) = MathF.SinCos(float.DegreesToRadians(ShapeAngle) * share);
        return (new Vector3(cos, sin, 0) * (ShapeSize * share), new(cos * lean, sin * lean, straight));
    }

    private float Vary(float share) => 1 + share * (NextRandom() * 2 - 1);

    private float NextRandom()
    {
        _random ^= _random << 13;
        _random ^= _random >> 17;
        _random ^= _random << 5;
        return (_random >> 8) * (1f / (1 << 24));
    }

    private struct Particle
    {
        public Vector4 State; // place and age
        public Vector4 Speed; // of both: age grows by 1 a second
        public float Life, Size;
        public Vector2 Turn;  // cosine and sine of its angle

        public readonly Vector3 Place => State.AsVector3();
        public readonly Vector3 Velocity => Speed.AsVector3();
        public readonly float Age => State.W;
    }
}
