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
    /// <summary>Particles stay where they are when the node moves on.</summary>
    public bool InWorld;

    private Particle[] _particles = [];
    private Vector3 _lastPlace; // of the node; a fast one spreads its particles over its way
    private uint _random;       // of its own: the game's random numbers must not depend on what is shown

    private void MoveParticles(float seconds)
    {
        var fall = new Vector3(0, Gravity * seconds, 0);
        if (!InWorld && Gravity != 0)
            fall = Vector3.Transform(fall, Quaternion.Inverse(Node.Rotation));

        for (var i = 0; i < Count; i++)
        {
            ref var particle = ref _particles[i];
            particle.Age += seconds;
            if (particle.Age >= particle.Life)
            {
                particle = _particles[--Count];
                i--;
                continue;
            }

            particle.Velocity -= fall;
            particle.Place += particle.Velocity * seconds;
        }
    }

    /// <param name="ago">Share of the frame since its birth.</param>
    private void AddParticle(float ago)
    {
        if (Count >= Cap)
            return;

        if (Count == _particles.Length)
            Array.Resize(ref _particles, Math.Min(Math.Max(16, Count * 2), Cap));

        var (place, way) = Start();
        var (sin, cos) = MathF.SinCos(Spread.W * MathF.PI * (NextRandom() * 2 - 1));
        var particle = new Particle
        {
            Place = place,
            Velocity = way * (Speed * Vary(Spread.Y)),
            Life = Life * Vary(Spread.X),
            Size = Size * Vary(Spread.Z),
            Turn = new(cos, sin),
        };
        if (InWorld)
        {
            particle.Place = Node.ToWorld(place) + (_lastPlace - Node.Position) * ago;
            particle.Velocity = Vector3.Transform(particle.Velocity, Node.Rotation);
            particle.Size *= Node.WorldScale.X;
        }

        _particles[Count++] = particle;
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
        public Vector3 Place, Velocity;
        public float Age, Life, Size;
        public Vector2 Turn; // cosine and sine of its angle
    }
}
