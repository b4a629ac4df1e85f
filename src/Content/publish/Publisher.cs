using System.Security.Cryptography;
using System.Text;
using static Meridel.ResourceUpdateManager;

namespace Meridel.Content;

/// <summary>
/// Writes the folder that players' games fetch a new version from. Files of earlier versions stay in it: who comes
/// from an old version needs what has changed since.
/// </summary>
/// <param name="lastFolder">Package or server folder of the version before.</param>
internal sealed class Publisher(string package, string lastFolder, string serverFolder, ECDsa key)
{
    private const int Large = 64 * 1024; // bytes; smaller files are sent as they are

    /// <returns>The files that are new, in order of their names.</returns>
    /// <exception cref="InvalidDataException">The version is not newer than the last one, or that is not the server's.</exception>
    public IReadOnlyList<string> Publish(ClientVersion version)
    {
        // Only its own list tells what lies in a server folder, and in which form.
        if (lastFolder != serverFolder && File.Exists(Path.Combine(serverFolder, NAME_VERSION_FILE_NAME)))
            throw new InvalidDataException($"{serverFolder} holds a version already: that is the last one, not {lastFolder}");

        var lastFile = Path.Combine(lastFolder, NAME_VERSION_FILE_NAME);
        if (!File.Exists(lastFile))
            throw new InvalidDataException($"{lastFolder} holds no version: the first time, --last names the players' package");

        var before = new ClientVersion(File.ReadLines(lastFile).FirstOrDefault());
        if (!version.Valid || !before.Valid || version <= before)
            throw new InvalidDataException($"\"{version}\" is no version after the one in {lastFolder}");

        var last = new Dictionary<string, UpdateInfo>();
        UpdateList.Read(File.ReadAllText(Path.Combine(lastFolder, NAME_UPDATE_FILE_NAME)), last);

        var files = ResourceList.Of(package);
        var changed = new List<UpdateInfo>();
        for (var i = 0; i < files.Count; i++)
        {
            if (last.TryGetValue(files[i].m_strPath, out var old) && old.m_strHashString == files[i].m_strHashString)
                files[i] = old; // and it is served as it was
            else
                changed.Add(files[i]);
        }

        Parallel.ForEach(changed, Send);
        var list = UpdateList.Write(files);
        var versionLine = VersionFile.LineOf(version);

        // The version comes last: a game fetches the other files only after it has seen it.
        Write(NAME_UPDATE_FILE_NAME, list);
        Write(UpdateSignature.FileName, UpdateSignature.Make(key, versionLine, list));
        Write(NAME_VERSION_FILE_NAME, Encoding.UTF8.GetBytes(versionLine + "\n"));
        return changed.ConvertAll(f => f.m_strPath);
    }

    private void Send(UpdateInfo file)
    {
        var source = Path.Combine(package, file.m_strPath);
        if (file.m_nSize < Large || file.m_strPath == NAME_ASSET_BUNDLE_MANIFEST_UPDATE) // which is read before anything is unpacked
        {
            Write(file.m_strPath, File.ReadAllBytes(source));
            return;
        }

        using var content = File.OpenRead(source);
        var packed = new MemoryStream();
        LzmaCompression.Pack(content, packed);
        var bytes = packed.ToArray();
        Write(file.m_strPath, bytes);
        file.m_nCompressed = 1;
        file.m_nSize = bytes.Length;
    }

    private void Write(string path, byte[] content) => AtomicFile.Write(Path.Combine(serverFolder, path), content);
}
