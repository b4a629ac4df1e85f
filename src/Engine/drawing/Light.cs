namespace Engine;

public sealed class Light : Component
{
    public bool IsPoint;
    public float Range = 10, Intensity = 1;
    public Color Color = Color.White;
}
