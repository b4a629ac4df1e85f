namespace Engine;

/// <summary>Shines along the z axis of its node, like the sun, or all around as a lamp.</summary>
public sealed class Light : Component
{
    internal static readonly RunningList<Light> Running = [];

    public bool IsPoint;
    public float Range = 10, Intensity = 1;
    public Color Color = Color.White;

    internal override IRunningList ListedIn => Running;
}
