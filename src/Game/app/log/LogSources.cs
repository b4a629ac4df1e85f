namespace Meridel;

/// <summary>Nobody asks here any more: the log calls the others itself. Goes with the last line that fills it.</summary>
internal static class LogSources
{
    public static Func<string?> BugUrl = () => null;
    public static Func<string?> Version = () => null;
    public static Func<int> PlayerId = () => -1;
    public static Action<string, string> SetSystemInfo = (_, _) => { };
}
