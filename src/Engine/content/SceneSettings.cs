/*
 * Holds a scene's look, filled by ReadScene over these defaults, until Apply copies it to
 * SceneLook, replacing the light maps of the scene before.
 */
namespace Engine;

/// <summary>The "look" of a scene file.</summary>
internal sealed class SceneSettings
{
    public Color Ambient = Color.White;
    public Fog Fog;
    public LightMapPair[] LightMaps = [];

    public sealed class LightMapPair { public Texture? Color, Direction; }

    public void Apply()
    {
        SceneLook.Ambient = Ambient;
        SceneLook.Fog = Fog;
        SceneLook.LightMaps.Clear();
        foreach (var maps in LightMaps)
            SceneLook.LightMaps.Add((maps.Color, maps.Direction));
    }
}
