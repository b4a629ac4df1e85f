using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>An open bundle file: its table, and the bytes of each asset. Any thread may read.</summary>
internal sealed class BundleFile : IDisposable
{
    private readonly SafeFileHandle _handle;
    private readonly Dictionary<string, int> _byName = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Refuses whatever is damaged with an InvalidDataException.</summary>
    public BundleFile(string path)
    {
        FilePath = path;
        // Others may replace the file meanwhile, as an update does.
        _handle = File.OpenHandle(path, share: FileShare.Read | FileShare.Delete);
        try
        {
            Hash = BundleFormat.ReadHead(_handle, out var length);
            BundleFormat.CheckHash(_handle, Hash);
            Entries = BundleFormat.ReadTable(_handle, length);
        }
        catch
        {
            _handle.Dispose();
            throw;
        }

        var names = new string[Entries.Length];
        for (var i = 0; i < names.Length; i++)
            names[i] = Entries[i].Name;

        Names = names;
        IndexNames();
    }

    public string FilePath { get; }
    public byte[] Hash { get; }
    public BundleEntry[] Entries { get; }
    public IReadOnlyList<string> Names { get; }

    /// <summary>The asset of that full path, file name or stem, ignoring case; else -1.</summary>
    public int Find(string name) => _byName.GetValueOrDefault(name, -1);

    public byte[] Read(int index)
    {
        var entry = Entries[index];
        var bytes = new byte[entry.Length];
        for (var at = 0; at < bytes.Length;)
        {
            var count = RandomAccess.Read(_handle, bytes.AsSpan(at), entry.Offset + at);
            if (count == 0)
                throw new InvalidDataException($"{FilePath}: \"{entry.Name}\" is cut off");

            at += count;
        }

        return bytes;
    }

    public void Dispose() => _handle.Dispose();

    /// <summary>What reading a file may throw; the file is to blame, not the program.</summary>
    public static bool IsFault(Exception e) =>
        e is IOException or InvalidDataException or UnauthorizedAccessException or ObjectDisposedException;

    // A full path goes before a file name of the same text, and that before a stem.
    private void IndexNames()
    {
        for (var i = 0; i < Entries.Length; i++)
            _byName.TryAdd(Entries[i].Name, i);

        for (var i = 0; i < Entries.Length; i++)
            _byName.TryAdd(Path.ChangeExtension(Entries[i].Name, null), i);

        for (var i = 0; i < Entries.Length; i++)
            _byName.TryAdd(Path.GetFileName(Entries[i].Name), i);

        for (var i = 0; i < Entries.Length; i++)
            _byName.TryAdd(Path.GetFileNameWithoutExtension(Entries[i].Name), i);
    }
}
