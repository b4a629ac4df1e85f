namespace Engine;

/// <summary>Asset paths as files write them: "/models/army/soldier.glb#Run", where "#Run" is a part of the file.</summary>
internal static class AssetPath
{
    /// <summary>Without the leading "/".</summary>
    public static (string Path, string Part) Split(string path)
    {
        var start = path.StartsWith('/') ? 1 : 0;
        var mark = path.IndexOf('#');
        return mark < 0 ? (path[start..], "") : (path[start..mark], path[(mark + 1)..]);
    }

    /// <summary>The path of a file that lies beside another one.</summary>
    public static string Beside(string path, string file) => $"/{path.AsSpan(0, path.LastIndexOf('/') + 1).TrimStart('/')}{file}";
}
