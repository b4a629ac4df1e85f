using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Meridel;

/// <summary>
/// A file of records: each is a 4-byte length and as many bytes. Its name lies below the folder of the signed-in
/// player or below the one that all players share.
/// </summary>
public sealed class TsBinaryFile
{
    internal const int LongestRecord = 100 * 1024;
    private const int LengthSize = 4;

    private Stream? _fileiter;
    private long _length; // of the file when it was opened: asking for it each time costs more than the reading
    private AtomicFile? _replacement; // owns the stream while a whole file is being replaced

    /// <summary>A length that no writer gives was met since the file was opened. An empty record is none.</summary>
    internal bool HasWrongLength { get; private set; }

    internal bool IsAtEnd => _fileiter?.Position == _length;

    /// <summary>Only the mode that creates files makes their folders too.</summary>
    public bool OpenFile(string file, FileMode mode, bool isGlobal)
    {
        CloseFile();
        if (!TryGetPath(file, isGlobal, out var path))
            return false;

        try
        {
            path = OwnFolders.Writable(path);
            if (mode == FileMode.Create)
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            else if (!File.Exists(path))
                return false;

            Open(new FileStream(path, mode, mode == FileMode.Append ? FileAccess.Write : FileAccess.ReadWrite, FileShare.Read));
            return true;
        }
        catch (Exception e)
        {
            Repo.LogError(e);
            return false;
        }
    }

    /// <summary>Records that lie in memory, or anywhere else.</summary>
    internal void Open(Stream records)
    {
        CloseFile();
        _fileiter = records;
        _length = records.Length;
        HasWrongLength = false;
    }

    public void CloseFile()
    {
        var (replacement, file) = (_replacement, _fileiter);
        (_replacement, _fileiter) = (null, null);
        try
        {
            replacement?.Dispose();
            file?.Dispose();
        }
        catch (IOException e)
        {
            // The last bytes have found no room on the disk. Of a replacement, that is known by now.
            if (replacement is null)
                Repo.LogError(e);
        }
    }

    /// <summary>Begins a file anew. The old one stays until <see cref="Commit"/>.</summary>
    internal bool OpenReplacement(string file, bool isGlobal)
    {
        CloseFile();
        if (!TryGetPath(file, isGlobal, out var path))
            return false;

        try
        {
            _replacement = new AtomicFile(OwnFolders.Replaceable(path));
            _fileiter = _replacement.Stream;
            return true;
        }
        catch (Exception e)
        {
            Repo.LogError(e);
            return false;
        }
    }

    /// <summary>The new file takes its place, and is closed.</summary>
    internal bool Commit()
    {
        try
        {
            _replacement!.Commit();
            return true;
        }
        catch (Exception e)
        {
            Repo.LogError(e);
            return false;
        }
        finally
        {
            CloseFile();
        }
    }

    /// <summary>When false, the file is closed and of no use.</summary>
    public bool WriteToFile(ByteBuffer Buffer)
    {
        if (_fileiter is null)
            return false;

        if (Buffer.Length > LongestRecord)
        {
            var name = (_fileiter as FileStream)?.Name;
            Repo.LogError($"{name}: a record of {Buffer.Length} bytes not written, {LongestRecord} is the most");
            CloseFile();
            return false;
        }

        try
        {
            Span<byte> length = stackalloc byte[LengthSize];
            BinaryPrimitives.WriteInt32LittleEndian(length, Buffer.Length);
            _fileiter.Write(length);
            _fileiter.Write(Buffer.Span);
            return true;
        }
        catch (Exception e)
        {
            Repo.LogError(e);
            CloseFile();
            return false;
        }
    }

    /// <summary>The length of the record; 0 at the end, 4 and an empty buffer for an empty record or a wrong length.</summary>
    public int ReadFromFile(ByteBuffer Buffer)
    {
        if (_fileiter is null)
            return 0;

        try
        {
            Span<byte> prefix = stackalloc byte[LengthSize];
            if (_length - _fileiter.Position < LengthSize)
                return 0;

            _fileiter.ReadExactly(prefix);
            Buffer.clear();
            var length = BinaryPrimitives.ReadInt32LittleEndian(prefix);
            HasWrongLength |= length is < 0 or > LongestRecord;
            if (length is < 1 or > LongestRecord)
                return LengthSize;

            // A crash while it was written has cut the last record off.
            if (length > _length - _fileiter.Position)
                return 0;

            CollectionsMarshal.SetCount(Buffer.Data, length);
            _fileiter.ReadExactly(Buffer.Span);
            return length;
        }
        catch (Exception e)
        {
            Repo.LogError(e);
            CloseFile();
            return 0;
        }
    }

    /// <summary>Reads a record that says how many follow. False when it is anything else.</summary>
    internal bool TryReadCount(ByteBuffer record, out int count)
    {
        count = ReadFromFile(record) > 0 && record.Length == sizeof(int) ? record.ReadInt() : -1;
        return count >= 0;
    }

    public bool DeleteFile(string file, bool isGlobal)
    {
        if (!TryGetPath(file, isGlobal, out var path) || !File.Exists(path))
            return false;

        try
        {
            File.Delete(OwnFolders.Replaceable(path));
            return true;
        }
        catch (Exception e)
        {
            Repo.LogError(e);
            return false;
        }
    }

    /// <summary>With everything inside.</summary>
    public bool DeleteDir(bool isGlobal, string dirName)
    {
        if (!TryGetPath(dirName, isGlobal, out var path) || !Directory.Exists(path))
            return false;

        Directory.Delete(OwnFolders.Replaceable(path), recursive: true);
        return true;
    }

    // Names come from scripts and servers, some with a leading or a wrong slash.
    private static bool TryGetPath(string name, bool isGlobal, out string path)
    {
        var relative = (name is ['/' or '\\', .. var rest] ? rest : name).Replace('\\', '/');
        if (SafePath.TryResolve(Utility.GetUserRootPath(isGlobal), relative, out path))
            return true;

        Repo.LogError($"No player's file can have this name: {name}");
        return false;
    }
}
