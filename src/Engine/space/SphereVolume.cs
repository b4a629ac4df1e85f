namespace Engine;

/// <summary>It stays round under uneven scales: the largest counts.</summary>
public sealed class SphereVolume : RoundVolume
{
    private protected override RoundShape Round(Vector3 center, Axes axes)
    {
        var scale = MathF.Max(axes.Scale.X, MathF.Max(axes.Scale.Y, axes.Scale.Z));
        return new RoundShape(center, center, MathF.Abs(Radius) * scale);
    }
}
