namespace Meridel;

/// <summary>The flash of an effect: a lamp whose strength follows a curve, on the engine's clock.</summary>
public sealed class ParticleLight : Component, IEveryFrame
{
    /// <summary>None: the light of this node, which gets one if need be.</summary>
    public Light? targetLight;
    public int range;
    public Color color = Color.White;
    /// <summary>Over the seconds since it was enabled.</summary>
    public Curve? power;
    public float startTime;

    protected override void OnEnabled() => startTime = Clock.Now;

    protected override void OnStarted()
    {
        targetLight = targetLight.OrNull() ?? Node.Get<Light>() ?? Node.Add<Light>();
        targetLight.IsPoint = true;
        targetLight.Range = range;
        targetLight.Color = color;
        startTime = Clock.Now;
    }

    public void EveryFrame()
    {
        if (power is { Keys.Count: > 0 })
            targetLight?.Intensity = power.At(Clock.Now - startTime);
    }
}
