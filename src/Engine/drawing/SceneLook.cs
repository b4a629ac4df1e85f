namespace Engine;

/// <summary>Linear fog thickens from its start to its end, the others by their density. Shaders know these numbers.</summary>
public enum FogMode { None, Linear, Exponential, Squared }

public struct Fog
{
    public bool On;
    public Color Color;
    public float Density, Start, End;
    public FogMode Mode;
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
