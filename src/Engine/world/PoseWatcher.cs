namespace Engine;

/// <summary>Hears when a node, or one above it, moves. It hears the next move only after somebody has read the pose.</summary>
internal abstract class PoseWatcher
{
    /// <summary>The watchers of one node form a chain.</summary>
    public PoseWatcher? Next;

    public abstract void Moved();
}
