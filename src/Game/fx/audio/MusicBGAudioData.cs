namespace Meridel;

/// <summary>Which music belongs to which scene.</summary>
public sealed class MusicBGAudioData : DataAsset
{
    public List<SceneBGAudioData> sceneBGAudioDataList = [];

    public List<SceneBGAudioData> GetScenBGAudioDataList() => sceneBGAudioDataList;
}

public sealed class SceneBGAudioData
{
    public int priority = 1;
    /// <summary>As the engine names the scene.</summary>
    public string sceneName = "";
    /// <summary>Of an <see cref="AudioData"/>.</summary>
    public string audioDataName = "";
    public string audioDataPath = "";

    public static SceneBGAudioData Clone(SceneBGAudioData entry) => (SceneBGAudioData)entry.MemberwiseClone();
}
