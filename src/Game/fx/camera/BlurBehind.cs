namespace Meridel;

/// <summary>Blurs a camera's picture while it is enabled, for a panel to stand out against.</summary>
public sealed class BlurBehind : ImageEffect
{
    public static BlurBehind? Instance { get; private set; }

    protected override void OnCreated() => Instance = this;

    protected override void OnDestroyed()
    {
        if (Instance == this)
            Instance = null;
    }
}
