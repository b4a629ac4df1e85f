namespace Meridel;

/// <summary>The way of a scene's bundle into memory. A failed one never calls its listener.</summary>
public sealed class SceneRequest : IWaitable
{
    public bool IsDone { get; private set; }
    public bool HasFailed { get; private set; }

    internal void Finish(bool hasFailed = false)
    {
        IsDone = true;
        HasFailed = hasFailed;
    }
}
