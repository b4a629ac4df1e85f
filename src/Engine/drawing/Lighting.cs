/*
 * Gather sorts the running lights into one sun and a list of lamps, and the other methods read
 * that choice, so it has to run before them. While it joins items, ItemWriter asks IsSame whether
 * a drawable could be lit differently from the last one, and calls AddUniforms when the old
 * uniforms don't serve. AddUniforms adds only what the shader needs, and with more lamps than a
 * shader takes it keeps those nearest to the middle of the drawable's bounds.
 */
namespace Engine;

/// <summary>What lit shaders are told: ambient light, the sun, the nearest lamps, fog.</summary>
internal sealed class Lighting
{
    private static readonly int Time = Shader.Id("uSceneTime"), Ambient = Shader.Id("uAmbient");
    private static readonly int SunWay = Shader.Id("uSunWay"), SunColor = Shader.Id("uSunColor");
    private static readonly int FogColor = Shader.Id("uFogColor"), FogReach = Shader.Id("uFog");
    private static readonly int LightMap = Shader.Id("uLightMap"), LightMapArea = Shader.Id("uLightMap_Area");
    private static readonly int[] LampPlaces = Ids("uLampPlace"), LampColors = Ids("uLampColor");

    private readonly List<Light> _lamps = [];
    private Light? _sun;

    /// <summary>Once a frame: the strongest directional light is the sun.</summary>
    public void Gather()
    {
        _sun = null;
        _lamps.Clear();
        foreach (var light in Light.Running)
        {
            // Only a greater intensity replaces the sun, so of two equal ones the first in the
            // list stays.
            if (light.IsPoint)
                _lamps.Add(light);
            else if (_sun == null || light.Intensity > _sun.Intensity)
                _sun = light;
        }
    }

    /// <summary>Whether both drawables are told the same.</summary>
    public bool IsSame(Drawable? a, Drawable? b, ShaderNeeds needs)
    {
        // Up to ShaderHead.Lamps lamps, every drawable gets all of them and its place doesn't
        // matter; beyond that the choice hangs on where it is.
        var places = (needs & ShaderNeeds.Light) != 0 && _lamps.Count > ShaderHead.Lamps;
        var maps = (needs & ShaderNeeds.LightMap) != 0 && (a?.LightMap != b?.LightMap || a?.LightMapArea != b?.LightMapArea);
        return a == b || !(places || maps);
    }

    public void AddUniforms(RenderListBuilder list, ShaderNeeds needs, Drawable? drawable)
    {
        if ((needs & ShaderNeeds.Time) != 0)
            list.AddUniform(Time, new(Clock.SceneTime, 0, 0, 0));
        if ((needs & ShaderNeeds.Light) != 0)
            AddLights(list, drawable?.Bounds.Center ?? default);
        if ((needs & ShaderNeeds.Fog) != 0)
        {
            ref readonly var fog = ref SceneLook.Fog;
            list.AddUniform(FogColor, fog.Color.ToVector());
            list.AddUniform(FogReach, new(fog.On ? (int)fog.Mode : 0, fog.Density, fog.Start, fog.End));
        }

        if ((needs & ShaderNeeds.LightMap) != 0)
        {
            var maps = SceneLook.LightMaps;
            // As uint a negative index becomes huge, so -1 fails the same test as an index past
            // the end, and the white texture steps in.
            var map = drawable != null && (uint)drawable.LightMap < (uint)maps.Count ? maps[drawable.LightMap].Color.OrNull() : null;
            list.AddTexture(LightMap, (map ?? Texture.White).Handle);
            list.AddUniform(LightMapArea, drawable?.LightMapArea ?? default);
        }
    }

    private void AddLights(RenderListBuilder list, Vector3 at)
    {
        list.AddUniform(SunWay, _sun == null ? default : new(-_sun.Node.Forward, 0));
        list.AddUniform(SunColor, _sun == null ? default : _sun.Color.ToVector() * _sun.Intensity);

        // In the order of the list, so that drawables with the same lamps have the same uniforms.
        var farthest = _lamps.Count > ShaderHead.Lamps ? NearestReach(at) : float.MaxValue;
        var count = 0;
        // Lamps exactly as far away as the last chosen one pass the distance test too; the bound
        // on count keeps them from running past the uniform arrays.
        for (var i = 0; i < _lamps.Count && count < ShaderHead.Lamps; i++)
        {
            var lamp = _lamps[i];
            if (Distance(lamp, at) > farthest)
                continue;

            list.AddUniform(LampPlaces[count], new(lamp.Node.Position, MathF.Max(lamp.Range, 0.001f)));
            list.AddUniform(LampColors[count++], lamp.Color.ToVector() * lamp.Intensity);
        }

        // Comes last because W, in place of the colour's alpha, carries the number of lamps
        // written above; the slots after them are not set.
        list.AddUniform(Ambient, SceneLook.Ambient.ToVector() with { W = count });
    }

    // How far away the last of the nearest lamps is.
    private float NearestReach(Vector3 at)
    {
        // Stays sorted from near to far: a nearer lamp takes its slot and pushes the rest on. With
        // three slots at 1, 4 and 9, a distance of 2 leaves 1, 2 and 4, and 9 drops out.
        Span<float> nearest = stackalloc float[ShaderHead.Lamps];
        nearest.Fill(float.MaxValue);
        foreach (var lamp in _lamps)
        {
            var distance = Distance(lamp, at);
            for (var i = 0; i < nearest.Length; i++)
                if (distance < nearest[i])
                    (distance, nearest[i]) = (nearest[i], distance);
        }

        return nearest[^1];
    }

    /// <summary>
    /// Squared, which spares the root and is enough since these are only compared with each other.
    /// </summary>
    private static float Distance(Light lamp, Vector3 at) => Vector3.DistanceSquared(lamp.Node.Position, at);

    private static int[] Ids(string name)
    {
        var ids = new int[ShaderHead.Lamps];
        for (var i = 0; i < ids.Length; i++)
            ids[i] = Shader.Id($"{name}[{i}]");
        return ids;
    }
}
