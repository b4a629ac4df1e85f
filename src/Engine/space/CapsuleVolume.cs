namespace Engine;

/// <summary>Upright along the node's y axis. The height includes both round ends.</summary>
public sealed class CapsuleVolume : RoundVolume
{
    [Stored]
    public float Height
    {
        get;
        set
        {
            field = value;
            Resized();
        }
    }

    private protected override RoundShape Round(Vector3 center, Axes axes)
    {
        var radius = MathF.Abs(Radius) * MathF.Max(axes.Scale.X, axes.Scale.Z);
        var half = MathF.Max(MathF.Abs(Height) * axes.Scale.Y / 2 - radius, 0) * axes.Y;
        return new RoundShape(center - half, center + half, radius);
    }
}
