namespace Meridel;

/// <summary>Which set of sounds answers an event.</summary>
public sealed class AudioClass
{
    public SoundEventType eventType = SoundEventType.None;
    /// <summary>Of an <see cref="AudioData"/>.</summary>
    public string audioPrefabName = "";
    public string audioPath = "";
    /// <summary>Its sounds stop when their object is switched off.</summary>
    public bool audioCloseStop;
}
