namespace Engine;

/// <summary>What the world calls of this folder in each frame.</summary>
internal static class DrawLoop
{
    public static void Particles() { }
    /// <summary>Cameras by depth, overlay canvases; one render list for the front.</summary>
    public static void Frame(IFront front) { }
    public static void Reset() { }
}
