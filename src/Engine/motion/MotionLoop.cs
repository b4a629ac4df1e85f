namespace Engine;

/// <summary>What the world calls of this folder in each frame.</summary>
internal static class MotionLoop
{
    /// <summary>Fixed step: clip players and state animators advance and raise their clips' events.</summary>
    public static void Step(float seconds) { }
    public static void Tweens() { }
    public static void Reset() { }
}
