namespace Whole.Tests;

internal static class LiveEffects
{
    /// <summary>How many effects play. There are no more keys than requests.</summary>
    public static int Count => Enumerable.Range(1, SParticleInfo.MaxCount).Count(key => ParticleManager.IsElemPlaying((uint)key));
}
