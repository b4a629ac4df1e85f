namespace Engine;

public struct Fog
{
    public bool On;
    public Color Color;
    public float Density, Start, End;
    /// <summary>1 linear, 2 exponential, 3 squared.</summary>
    public int Mode;
}

/// <summary>Light and air of the scene, as its file says.</summary>
public static class SceneLook
{
    public static Color Ambient = Color.White;
    public static Fog Fog;
    public static List<(Texture? Color, Texture? Direction)> LightMaps = [];

    internal static void Reset()
    {
        Ambient = Color.White;
        Fog = default;
        LightMaps.Clear();
    }
}
