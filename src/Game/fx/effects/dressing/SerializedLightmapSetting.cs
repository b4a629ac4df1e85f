namespace Meridel;

/// <summary>Gives a scene its light maps and its fog when it starts, and goes.</summary>
public sealed class SerializedLightmapSetting : Component
{
    /// <summary>Colours and directions of the light, by the index that drawables name.</summary>
    public Texture?[]? lightmapFar, lightmapNear;
    /// <summary>Has no effect.</summary>
    public int mode;
    public bool isFog;
    public Color fogColor;
    public float fogDensity, fogStartDistance, fogEndDistance;
    public int fogMode;

    protected override void OnStarted()
    {
        var (colors, directions) = (lightmapFar ?? [], lightmapNear ?? []);
        SceneLook.LightMaps.Clear();
        for (var i = 0; i < Math.Max(colors.Length, directions.Length); i++)
            SceneLook.LightMaps.Add((i < colors.Length ? colors[i] : null, i < directions.Length ? directions[i] : null));

        SceneLook.Fog = new Fog
        {
            On = isFog,
            Color = fogColor,
            Density = fogDensity,
            Start = fogStartDistance,
            End = fogEndDistance,
            Mode = (FogMode)fogMode,
        };
        if (Repo.IsLog)
            Repo.Log($"The scene has {SceneLook.LightMaps.Count} light maps; fog {isFog}, {fogColor}");

        Destroy();
    }
}
