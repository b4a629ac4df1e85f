/*
 * Decides which set of tracks the active scene needs and asks for it. The table of scenes is
 * loaded on creation, and its arrival calls ChangePlay, as do the end of a scene load and the end
 * of a track. ChangePlay looks up the scene's entry, leaves a running track of the same set alone,
 * and otherwise remembers the entry and loads the set, whose answer starts the track.
 */
namespace Meridel;

/// <summary>Gives each scene its music. Two scenes with the same set share it without a break.</summary>
public sealed partial class BGMusicManager : Component
{
    private const string musicBGAudioDataName = "MusicBGAudioData.asset";

    private MusicBGAudioData? musicBGAudioData;
    private SceneBGAudioData? sceneBGAudioData; // whose music was started last
    private SoundClass? currentSoundClass;
    private bool isLoadingScene;
    private int playIndex; // of the next track

    public static BGMusicManager? Instance { get; private set; }

    /// <summary>
    /// Kept after the first lookup and sought again when OrNull yields null. It stays null while
    /// there is no AudioSourceManager.
    /// </summary>
    public SoundSource? AudioSource => field.OrNull() ?? (field = AudioSourceManager.Instance?.GetBGMusicAudioSource());

    protected override void OnCreated()
    {
        Instance = this;
        Node.KeepAcrossScenes();
        LoadMusicBGAudioData();
    }

    protected override void OnDestroyed()
    {
        if (Instance == this)
            Instance = null;
    }

    public void LoadMusicBGAudioData() =>
        NewPool.AudioData?.LoadObject<MusicBGAudioData>(musicBGAudioDataName, OnCreateMusicBGAudioDataCallBack, null, null);

    public string GetSceneName() => Scenes.ActiveName;

    /// <summary>A copy of what the table says of the present scene.</summary>
    public SceneBGAudioData? GetSceneBGAudioData()
    {
        var scene = GetSceneName();
        var entry = musicBGAudioData?.sceneBGAudioDataList.Find(entry => entry.sceneName == scene);
        // The copy gives each request an identity of its own, by which OnCreateAudioDataCallBack
        // tells a late answer from the latest.
        return entry is null ? null : SceneBGAudioData.Clone(entry);
    }

    public void OnStartLoadScene() => isLoadingScene = true;

    public void OnFinishLoadScene()
    {
        isLoadingScene = false;
        playIndex = 0;
        ChangePlay();
    }

    public void Release() => Stop();

    /// <summary>Begins the present scene's music, or its next track.</summary>
    public void ChangePlay()
    {
        // Nothing is lost by leaving here, because the table's callback calls ChangePlay again.
        if (musicBGAudioData is null)
        {
            Repo.Warn("BG Music is load: False");
            return;
        }

        if (AudioManager.Instance is null or { pauseMusic: true })
            return;

        var entry = GetSceneBGAudioData();
        // If scenes A and B both name set X, B keeps A's running track and sceneBGAudioData keeps
        // A's entry. Once a track has ended, IsPlaying is false and the set is loaded for its next
        // one.
        if (entry is not null && IsCurrent(entry) && AudioSource is { IsPlaying: true })
        {
            Repo.LogWarning("same Music " + entry.audioDataName);
            return;
        }

        // Set before the request, since the answer is compared with this field.
        sceneBGAudioData = entry;
        CreateAudioData(entry);
    }

    public void CreateAudioData(SceneBGAudioData? entry)
    {
        if (entry is null)
            Repo.Warn("SceneBGAudioData is null");
        else if (string.IsNullOrEmpty(entry.audioDataName))
            Repo.Warn($"scene : {entry.sceneName}      audioDataName is nil ");
        else
            NewPool.AudioData?.LoadObject<AudioData>(entry.audioDataName + ".asset", OnCreateAudioDataCallBack, null, entry);
    }
}
