namespace Meridel;

/// <summary>
/// Names that come from scripts, servers or stored files become paths here. None leads out of its folder,
/// not even through a link that somebody put there.
/// </summary>
[NoOverrides]
internal static class SafePath
{
    /// <param name="relative">Names joined by "/".</param>
    /// <param name="full">Empty when the name is refused.</param>
    public static bool TryResolve(string root, string relative, out string full)
    {
        full = "";
        var path = Path.GetFullPath(root);
        foreach (var name in relative.Split('/'))
        {
            if (!IsPlain(name))
                return false;

            path = Path.Join(path, name);
            if (new FileInfo(path).LinkTarget is not null)
                return false;
        }

        full = path;
        return true;
    }

    /// <summary>Whether a whole path leads to something below the root.</summary>
    public static bool IsInside(string root, string path) =>
        TryResolve(root, Path.GetRelativePath(root, path).Replace(Path.DirectorySeparatorChar, '/'), out _);

    private static bool IsPlain(string name)
    {
        foreach (var c in name)
        {
            // Backslash and colon are harmless on one system and a way out on another.
            if (c is '\\' or ':' || char.IsControl(c))
                return false;
        }

        return name is not ("" or "." or "..");
    }
}
