namespace Meridel;

/// <summary>The one object that the engine drives. Hosts every routine that runs across frames.</summary>
public sealed partial class Game : Component
{
    /// <summary>None before it exists and after it is destroyed.</summary>
    public static Game? Instance { get; private set; }

    protected override void OnCreated() => Instance ??= this;

    protected override void OnDestroyed()
    {
        if (Instance == this)
            Instance = null;
    }
}
