namespace Engine;

/// <summary>What the world calls of this folder in each frame.</summary>
internal static class ContentLoop
{
    /// <summary>Opens start.bundle: project, built-in scenes and assets.</summary>
    public static void Start(WorldOptions options) { }
    /// <summary>Hands decoded assets and finished requests over, in order of arrival.</summary>
    public static void HandOver() { }
    /// <summary>At the end of a frame: a scene that is ready replaces the old one.</summary>
    public static void ChangeScene() { }
    public static void Reset() { }
}
