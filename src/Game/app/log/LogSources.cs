namespace Meridel;

/// <summary>
/// What the log asks of other subjects. It runs before they do, so each owner puts its answer here
/// as soon as it has one; until then a line or report goes out without.
/// </summary>
internal static class LogSources
{
    /// <summary>Set by <c>LuaScript</c>: the stack of the running script. Called on the main thread.</summary>
    public static Func<string> Traceback = () => "";

    /// <summary>Set by <c>PatchList</c>: where error reports go; null or empty holds them back.</summary>
    public static Func<string?> BugUrl = () => null;

    /// <summary>Set by <c>PatchList</c>: the version of the game's data.</summary>
    public static Func<string?> Version = () => null;

    /// <summary>Set by <c>Client</c>: the global id of the signed-in player, -1 for nobody.</summary>
    public static Func<int> PlayerId = () => -1;

    /// <summary>Set by <c>NativeSDKManager</c>: keeps a fact about this machine under its key.</summary>
    public static Action<string, string> SetSystemInfo = (_, _) => { };
}
