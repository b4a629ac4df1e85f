namespace Engine;

public enum EmitterShape { Point, Cone, Sphere }

public enum ParticleLook { Billboard, Upright, Flat, Stretched, Mesh }

/// <summary>A particle system.</summary>
public sealed class Emitter : Drawable
{
    public float Duration, Delay, Rate, Life, Speed, Size, Gravity, ShapeSize, ShapeAngle, Stretch;
    public bool Loop, InWorld;
    public int Cap;
    public Vector2[] Bursts = [];
    /// <summary>Random share of life, speed, size, angle.</summary>
    public Vector4 Spread;
    public Color Color = Color.White;
    public Curve? SizeOverLife, AlphaOverLife;
    public EmitterShape Shape;
    public ParticleLook Look;
    public Mesh? Mesh;
    public int SheetColumns = 1, SheetRows = 1;
    public bool Emitting;
    public float Time { get => throw null!; set => throw null!; }
    public int Count => throw null!;
    public bool IsAlive => throw null!;
    public void Play() => throw null!;
    public void Pause() => throw null!;
    public void Stop() => throw null!;
}
