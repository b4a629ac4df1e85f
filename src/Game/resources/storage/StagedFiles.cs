using System.Text;

namespace Meridel;

/// <summary>
/// New files that wait beside the old ones until all of them are there and checked. Then they take their places
/// together: a folder has the old set or the new one, wherever the program is cut off.
/// </summary>
internal static class StagedFiles
{
    private const string Suffix = ".new", PartSuffix = ".part";

    // Lists the files while they take their places.
    private const string Mark = "files" + Suffix;

    public static string PathOf(string path) => path + Suffix;

    /// <summary>Files of that name are ours.</summary>
    public static bool IsReserved(string path) => HasSuffix(path, Suffix) || HasSuffix(path, PartSuffix);

    /// <param name="names">Below the folder, joined by "/".</param>
    public static void TakePlaces(string folder, IReadOnlyCollection<string> names)
    {
        foreach (var name in names)
        {
            using var file = File.OpenHandle(PathOf(Path.Join(folder, name)), FileMode.Open, FileAccess.ReadWrite);
            RandomAccess.FlushToDisk(file);
        }

        AtomicFile.Write(Path.Join(folder, Mark), Encoding.UTF8.GetBytes(string.Join('\n', names)));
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
        foreach (var file in Directory.GetFiles(folder, "*", all))
        {
            if (IsReserved(file))
                File.Delete(file);
        }
    }

    private static void MoveListed(string folder)
    {
        var mark = Path.Join(folder, Mark);
        foreach (var name in File.ReadAllLines(mark))
        {
            var path = Path.Join(folder, name);
            if (File.Exists(PathOf(path))) // else it was moved before the program was cut off
                File.Move(PathOf(path), path, overwrite: true);
        }

        File.Delete(mark);
    }

    private static bool HasSuffix(string path, string suffix) => path.EndsWith(suffix, StringComparison.OrdinalIgnoreCase);
}
