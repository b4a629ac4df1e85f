/*
 * Runs the scene's music track by track. Play picks a record from a set and hands it to the
 * AudioManager, which reports the clip's length through GetAudioClipLength. That starts DelayPlay,
 * which waits and calls ChangePlay, and the set comes back to Play through
 * OnCreateAudioDataCallBack. Muting cancels the wait, and unmuting starts it again for the rest of
 * the track.
 */
using System.Collections;

namespace Meridel;

// One track after the other.
public sealed partial class BGMusicManager
{
    /// <summary>Plays the next track of a set.</summary>
    public void Play(AudioData audioData)
    {
        if (AudioManager.Instance is not { } manager)
        {
            Repo.Warn("AudioManager.Instance is null");
            return;
        }

        if (audioData.soundClassList.Count == 0)
        {
            Repo.Warn("soundClassList.Count <= 0");
            return;
        }

        var track = audioData.soundClassList[audioData.Choose(ref playIndex)];
        track.isBG = true;
        track.priority = sceneBGAudioData?.priority ?? track.priority;
        // The old track has to be released before currentSoundClass is overwritten, because
        // ReleaseCurrent reads it from there.
        ReleaseCurrent();
        currentSoundClass = track;
        manager.PlaySound(track, AudioSource, GetAudioClipLength, -1);
    }

    public void ReleaseCurrent()
    {
        if (currentSoundClass is { } track && (AudioManager.Instance?.DeleteAudioData(track) ?? false))
            AudioPoolOptimizer.DelAudioSourceForClip(track.clipName);
    }

    /// <summary>The manager has interrupted or continued the track already.</summary>
    public void OnChangeMusicPauseState(bool pauseMusic)
    {
        if (pauseMusic)
        {
            StopCallDelay();
            Stop();
        }
        else if (AudioSource is { IsPlaying: true } source && GetSceneBGAudioData() is { } entry && IsCurrent(entry))
        {
            // A track of 180 seconds that continues at second 60 gets a wait of 120.
            StartCallDelay(source.Sound!.Length - source.Time);
        }
        else
        {
            // The scene has changed meanwhile, or nothing has played yet.
            ReleaseCurrent();
            ChangePlay();
        }
    }

    public void GetAudioClipLength(SoundClass soundClass, float length) => StartCallDelay(length);

    /// <summary>The next track follows after so many seconds.</summary>
    public void StartCallDelay(float time)
    {
        StopCallDelay();
        Run(DelayPlay(time));
    }

    public void StopCallDelay() => StopRoutines();

    public IEnumerator DelayPlay(float time)
    {
        yield return Wait.RealSeconds(time);

        // One that was slowed down takes longer.
        while (AudioSource is { IsPlaying: true, Loop: false })
            yield return null;

        // During a scene change nothing starts here, since OnFinishLoadScene calls ChangePlay
        // itself.
        if (!isLoadingScene)
            ChangePlay();
    }

    /// <summary>
    /// A wait that is running goes on after this; OnChangeMusicPauseState cancels it separately.
    /// </summary>
    public void Stop() => AudioSource?.Pause();

    /// <summary>
    /// Multiplies the present volume, so calls add up: 0.8 changed twice by 0.5 gives 0.2.
    /// ChangePitch replaces the value instead.
    /// </summary>
    public void ChangeVolume(float value) => AudioSource?.Volume *= value;

    public void ChangePitch(float value) => AudioSource?.Pitch = value;

    public void OnCreateMusicBGAudioDataCallBack(EngineObject? asset, object? param, LGObject? logic)
    {
        if (asset is not MusicBGAudioData table)
        {
            Repo.Warn("Load MusicBGAudioData fail");
            return;
        }

        musicBGAudioData = table;
        ChangePlay();
    }

    /// <summary>
    /// The request's entry comes back as param and is compared by reference, so an answer counts
    /// only while its request is the latest, even if two of them name the same set.
    /// </summary>
    public void OnCreateAudioDataCallBack(EngineObject? asset, object? param, LGObject? logic)
    {
        if (asset is not AudioData tracks)
            Repo.LogError("Load fail");
        else if (param == sceneBGAudioData)
            Play(tracks); // else another request has followed
    }

    private bool IsCurrent(SceneBGAudioData entry) => entry.audioDataName == sceneBGAudioData?.audioDataName;
}
