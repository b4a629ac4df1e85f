namespace Meridel;

/// <summary>Plays recorded battles. There are none yet.</summary>
public sealed partial class RecPlay
{
    public static RecPlay Instance { get; } = new();

    /// <summary>Nothing is sent to the servers meanwhile.</summary>
    public bool IsPlaying { get; internal set; }

    internal void Update() { }
}
