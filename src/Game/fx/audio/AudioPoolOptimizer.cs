namespace Meridel;

/// <summary>Loads clips, and counts how many sounds play each.</summary>
public static class AudioPoolOptimizer
{
    private const string packagePath = "Audio/";

    // Clips of names that differ only in letter case are the same.
    private static readonly Dictionary<string, int> audioResourceTargetsByName = new(StringComparer.OrdinalIgnoreCase);
    private static readonly Dictionary<(string Name, string Path), (string Asset, string Bundle)> Files = [];

    public static void AddAudioSourceForClip(string clipName) =>
        audioResourceTargetsByName[clipName] = CountOfClipNameAudioSources(clipName) + 1;

    public static void DelAudioSourceForClip(string clipName)
    {
        var count = CountOfClipNameAudioSources(clipName);
        if (count < 2)
            audioResourceTargetsByName.Remove(clipName);
        else
            audioResourceTargetsByName[clipName] = count - 1;
    }

    public static int CountOfClipNameAudioSources(string clipName) => audioResourceTargetsByName.GetValueOrDefault(clipName);

    public static void Clear() => audioResourceTargetsByName.Clear();

    /// <summary>Says nothing when there is no such clip.</summary>
    public static void LoadAudioClip(SoundClass soundClass, ResCallBackHandle? CallBack)
    {
        if (CallBack is null)
            return;

        LoadAudioClip(soundClass, (clip, param, logic) =>
        {
            if (clip is not null)
                CallBack(clip, param, logic);
        }, soundClass.clipName);
    }

    /// <summary>Hands the clip over, null when there is none.</summary>
    internal static void LoadAudioClip(SoundClass soundClass, ResCallBackHandle done, object param)
    {
        var key = (soundClass.clipName, soundClass.clipPath);
        if (!Files.TryGetValue(key, out var file))
        {
            var name = Path.GetFileNameWithoutExtension(soundClass.clipName);
            file = (name + Path.GetExtension(soundClass.clipPath), $"{packagePath}{name}{ResourceBundleManager.STR_RESOURCE_POSTNAME}");
            Files.Add(key, file);
        }

        if (NewPool.Audio is { } pool)
            pool.LoadObject<Sound>(file.Asset, done, file.Bundle, param);
        else
            done(null, param, null); // the game is ending
    }
}
