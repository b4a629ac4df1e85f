namespace Meridel.Content;

/// <summary>A file below content/.</summary>
/// <param name="origin">The file that this one was made from, if it is none itself.</param>
internal sealed class SourceFile(string path, byte[] bytes, SourceFile? origin = null)
{
    /// <summary>The asset path: below content/, with "/". Letter case never matters when something is looked up.</summary>
    public string Asset { get; } = path.ToLowerInvariant();

    /// <summary>The file's name without extension, in lower case.</summary>
    public string Stem => System.IO.Path.GetFileNameWithoutExtension(Asset);

    public string Path => path;

    /// <summary>As they are packed.</summary>
    public byte[] Bytes { get; set; } = bytes;

    public AssetKind Kind => AssetKinds.Of(Asset);

    /// <summary>Sets something for the whole program, and is no asset.</summary>
    public bool IsSetting => Asset is Builder.ProjectFile or Builder.SettingsFile;

    /// <summary>The intro, which lies in the package as it is.</summary>
    public bool IsMovie => Asset.Equals(PlayMV.MovieFile, StringComparison.OrdinalIgnoreCase);

    /// <summary>Lies in start.bundle alone.</summary>
    public bool IsBuiltIn { get => field || IsSetting; set; }

    /// <summary>The files that it needs. Known after the check.</summary>
    public HashSet<SourceFile> References { get; } = [];

    public override string ToString() => origin?.ToString() ?? $"content/{path}";
}
