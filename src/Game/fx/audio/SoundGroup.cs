namespace Meridel;

/// <summary>The sounds of one priority.</summary>
internal sealed class SoundGroup(int priority)
{
    public readonly List<SoundPlay> Plays = [];

    public int Priority => priority;

    /// <summary>Each step down halves the volume.</summary>
    public int Rank;
}
