namespace Meridel;

public enum PlayType { PlayRandom, PlaySpecific }

/// <summary>Sounds of which one answers an event.</summary>
public sealed class SoundClassGroup
{
    public SoundEventType eventType = SoundEventType.None;
    public PlayType playType = PlayType.PlaySpecific;
    /// <summary>Which one PlaySpecific takes.</summary>
    public int playIndex;
    public List<SoundClass> SoundClassList = [];
}
