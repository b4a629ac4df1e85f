namespace Meridel;

/// <summary>
/// The border around the game's files: it writes in its live and persistent folders, and reads there and in its package.
/// Scripts can call any method and replace any answer, those of private ones too, so no path can be trusted for where it
/// came from. Each method that touches a file asks here itself, and uses the path that it gets back.
/// </summary>
[NoOverrides]
internal static class OwnFolders
{
    private const string FileScheme = "file://";

    public static bool CanRead(string? path) => Whole(path) is { } whole
        && (IsWritten(whole) || IsIn(App.PackageFolder, whole) && !IsSettings(whole));

    /// <exception cref="UnauthorizedAccessException">It lies elsewhere, or behind a link.</exception>
    public static string Readable(string? path) => CanRead(path) ? Whole(path)! : throw Refusal(path);

    /// <inheritdoc cref="Readable"/>
    public static string Writable(string? path) => Whole(path) is { } whole && IsWritten(whole) ? whole : throw Refusal(path);

    /// <summary>For what is deleted, or replaced as a whole. It may be a link itself: nobody follows it.</summary>
    /// <inheritdoc cref="Readable"/>
    public static string Replaceable(string? path) =>
        Whole(path) is { } whole && Path.GetDirectoryName(whole) is { } folder && IsWritten(folder) ? whole : throw Refusal(path);

    /// <summary>Any web address, or that of a readable file. A request for another file has failed at once.</summary>
    /// <exception cref="UnauthorizedAccessException">The file to save in is not replaceable.</exception>
    public static WebRequest Request(string address, long maxBytes = 1 << 20, string? toFile = null)
    {
        if (address.StartsWith(FileScheme, StringComparison.OrdinalIgnoreCase) && !CanRead(WebRequest.PathIn(address)))
            return WebRequest.Failed(Refusal(address).Message);

        return WebRequest.Get(address, maxBytes, toFile is null ? null : Replaceable(toFile));
    }

    private static string? Whole(string? path) =>
        string.IsNullOrWhiteSpace(path) || path.Contains('\0') ? null : Path.TrimEndingDirectorySeparator(Path.GetFullPath(path));

    private static bool IsWritten(string path) => IsIn(App.LiveFolder, path) || IsIn(App.PersistentFolder, path);

    private static bool IsIn(string folder, string path) => path == folder || SafePath.IsInside(folder, path);

    // The settings and their key lie beside the live folder, which a player may have put into the package.
    private static bool IsSettings(string path) =>
        path.StartsWith(Path.Join(Path.GetDirectoryName(App.LiveFolder), "settings."), StringComparison.OrdinalIgnoreCase);

    private static UnauthorizedAccessException Refusal(string? path) => new($"\"{path}\" lies outside the game's folders");
}
