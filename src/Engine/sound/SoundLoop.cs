namespace Engine;

/// <summary>What the world calls of this folder in each frame.</summary>
internal static class SoundLoop
{
    public static void Start(ISoundOutput? output) { }
    /// <summary>Ear, places and volumes go to the mixer; ends come back.</summary>
    public static void Frame() { }
    public static void Reset() { }
}
