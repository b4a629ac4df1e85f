namespace Meridel;

/// <summary>A set of sounds or tracks.</summary>
public sealed class AudioData : DataAsset
{
    public PlayType playType = PlayType.PlaySpecific;
    public List<SoundClass> soundClassList = [];

    public List<SoundClass> GetSoundList() => soundClassList;

    /// <summary>The place of the sound that is next. In order, each call moves on by one.</summary>
    internal int Choose(ref int playIndex)
    {
        if (playType == PlayType.PlayRandom)
            return Chance.IndexForShow(soundClassList.Count);

        var chosen = playIndex % soundClassList.Count;
        playIndex = chosen + 1;
        return chosen;
    }
}
