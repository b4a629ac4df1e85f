namespace Engine;

/// <summary>How much the graphics card has to do. The levels stand in project.json, the lowest first.</summary>
public static class Quality
{
    private const string LevelKey = "Engine.Quality", EdgesKey = "Engine.AntiAliasing", VSyncKey = "Engine.VSync";
    private const string SlowKey = "Engine.SlowGpu";

    private static readonly string[] Usual = ["Fast", "Good", "Beautiful"];
    private static Project? _project;

    public static IReadOnlyList<string> Names
    {
        get
        {
            if (_project != Project.Current)
            {
                _project = Project.Current;
                field = _project.Quality.Length == 0 ? Usual : Array.ConvertAll(_project.Quality, level => level.Name);
            }

            return field;
        }
    } = Usual;

    /// <summary>Anti-aliasing follows at the next start: the window fixes it when it opens.</summary>
    public static int Level
    {
        get => Math.Clamp(Settings.Get(LevelKey, Names.Count - 1), 0, Names.Count - 1);
        set
        {
            var level = Math.Clamp(value, 0, Names.Count - 1);
            Settings.Set(LevelKey, level);
            if (level < Project.Current.Quality.Length)
                Settings.Set(EdgesKey, Project.Current.Quality[level].AntiAliasing);
        }
    }

    /// <summary>
    /// Above 0 each picture waits for the screen's next refresh. That is rarely wanted: desktops join pictures
    /// without tearing by themselves, and while the window waits it hears no clicks.
    /// </summary>
    public static int VSync
    {
        get => Settings.Get(VSyncKey, 0);
        set => Settings.Set(VSyncKey, Math.Clamp(value, 0, 4));
    }

    /// <summary>How many may live at once in all emitters together.</summary>
    internal static int Particles => Project.Current.Quality is { Length: > 0 } levels ? levels[Level].Particles : int.MaxValue;

    /// <summary>Samples per pixel that the window opens with.</summary>
    internal static int AntiAliasing => IsSlow ? 0 : Settings.Get(EdgesKey, 4);

    /// <summary>
    /// The processor draws. Smooth edges would triple the time of a frame, and each pass over the whole picture adds a
    /// fifth.
    /// </summary>
    public static bool IsSlow =>
        Environment.GetEnvironmentVariable("LIBGL_ALWAYS_SOFTWARE") is "1" or "true" || Settings.Has(SlowKey);

    /// <summary>For the next start: what draws is known only when the window stands.</summary>
    internal static void NoteGpu(string name)
    {
        if (name.Contains("llvmpipe") || name.Contains("SwiftShader") || name.Contains("Microsoft Basic"))
            Settings.Set(SlowKey, 1);
        else
            Settings.Delete(SlowKey);
    }
}
