using System.Text;

namespace Meridel;

/// <summary>
/// New files that wait beside the old ones until all of them are there and checked. Then they take their places
/// together: a folder has the old set or the new one, wherever the program is cut off.
/// </summary>
internal static class StagedFiles
{
    private const string Suffix = ".new", PartSuffix = ".part";

    /// <summary>
    /// Lists the files while they take their places. One that waits no more counts as moved: whoever deletes the waiting
    /// ones deletes this first.
    /// </summary>
    public const string Mark = "files" + Suffix;

    public static string PathOf(string path) => path + Suffix;

    /// <summary>Files of that name are ours.</summary>
    public static bool IsReserved(string path) => HasSuffix(path, Suffix) || HasSuffix(path, PartSuffix);

    /// <param name="names">Below the folder, joined by "/".</param>
    public static void TakePlaces(string folder, IReadOnlyCollection<string> names)
    {
        foreach (var name in names)
        {
            var waiting = OwnFolders.Writable(PathOf(Path.Join(folder, name)));
            using var file = File.OpenHandle(waiting, FileMode.Open, FileAccess.ReadWrite);
            RandomAccess.FlushToDisk(file);
        }

        AtomicFile.Write(OwnFolders.Replaceable(Path.Join(folder, Mark)), Encoding.UTF8.GetBytes(string.Join('\n', names)));
        MoveListed(folder);
    }

    /// <summary>Before anybody reads the folder: ends what was cut off, and deletes what never got ready.</summary>
    public static void Recover(string folder)
    {
        if (!Directory.Exists(folder))
            return;

        if (File.Exists(Path.Join(folder, Mark)))
            MoveListed(folder);

        var all = new EnumerationOptions { RecurseSubdirectories = true, AttributesToSkip = FileAttributes.ReparsePoint };
        foreach (var file in Directory.GetFiles(OwnFolders.Writable(folder), "*", all))
        {
            if (IsReserved(file))
                File.Delete(file);
        }
    }

    private static void MoveListed(string folder)
    {
        var mark = OwnFolders.Writable(Path.Join(folder, Mark));
        foreach (var name in File.ReadAllLines(mark))
        {
            var path = Path.Join(folder, name);
            if (File.Exists(PathOf(path))) // else it was moved before the program was cut off
                File.Move(OwnFolders.Writable(PathOf(path)), OwnFolders.Replaceable(path), overwrite: true);
        }

        File.Delete(mark);
    }

    private static bool HasSuffix(string path, string suffix) => path.EndsWith(suffix, StringComparison.OrdinalIgnoreCase);
}
