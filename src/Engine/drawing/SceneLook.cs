namespace Engine;

public struct Fog
{
    public bool On;
    public Color Color;
    public float Density, Start, End;
    /// <summary>1 linear, 2 exponential, 3 squared.</summary>
    public int Mode;
}

public static class SceneLook
{
    public static Color Ambient;
    public static Fog Fog;
    public static List<(Texture? Color, Texture? Direction)> LightMaps = [];
}
