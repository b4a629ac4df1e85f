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

    /// <summary>None of an empty group.</summary>
    internal SoundClass? Choose()
    {
        var count = SoundClassList.Count;
        if (count == 0)
            return null;

        return SoundClassList[playType == PlayType.PlayRandom ? Chance.IndexForShow(count) : playIndex % count];
    }
}
