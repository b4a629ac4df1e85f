/*
 * Logs a warning with the scene path and particle count of each given emitter that has particles,
 * while logging is on.
 */
namespace Meridel;

/// <summary>For scripts that look for the effects with the most particles.</summary>
public sealed class ParticleManagerDebugger : Component
{
    public int maxParticleCount = 5000;
    public bool enableDebug, showDetail;

    public static void PrintDebugInfo(Emitter?[] emitters)
    {
        foreach (var emitter in emitters)
        {
            if (Repo.IsLog && emitter is { Count: > 0 })
                Repo.LogWarningFormat("粒子场景中路径：{0},粒子数量{1}", PathOf(emitter.Node), emitter.Count);
        }
    }

    /// <summary>
    /// Climbs to the root before it writes: C under B under A gives A/B/C.
    /// </summary>
    private static string PathOf(Node node) => node.Parent is { } parent ? $"{PathOf(parent)}/{node.Name}" : node.Name;
}
