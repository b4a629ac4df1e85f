/*
 * Holds the steps that ExtractInternal and ExtractAll put in order: reading both versions and the
 * file list, comparing, deleting and copying. Results go to the fields streamingGameVersion,
 * persistentGameVersion and extractFileList, and the caller looks at HasError before it goes on.
 * LoadExtractFileList has to come before IsExtracted and LoadExtractFile, which both walk its
 * list.
 */
using System.Collections;

namespace Meridel;

// The single steps. Each reports a failure through SetFailed.
public sealed partial class ResourceExtractManager
{
    public void WritePersistentFile(string file, byte[] data)
    {
        try
        {
            // File names come from a list, so each is resolved against the resource folder first.
            // The exception is caught just below and ends the extraction like a failed write.
            if (!SafePath.TryResolve(PathTool.PersistencePath_RES, file, out var path))
                throw new InvalidDataException($"\"{file}\" leads out of the resource folder");

            AtomicFile.Write(OwnFolders.Replaceable(path), data);
        }
        catch (Exception e)
        {
            // ExtractAll reads this later to choose between the text for a full disk and the one
            // for a failed copy.
            _isDiskFull = StoredFile.IsDiskFull(e);
            Fail(e);
        }
    }

    /// <summary>Deletes the old list and all old bundles, those of a switch that was cut off too.</summary>
    public void DeltePersistentDirFile()
    {
        try
        {
            var folder = OwnFolders.Writable(PathTool.PersistencePath_RES);
            // File.Delete passes over a file that is not there, whereas Directory.Delete throws
            // for a missing folder, hence the test further down.
            File.Delete(Path.Join(folder, StagedFiles.Mark));
            File.Delete(Path.Join(folder, UpdateFile));
            var bundles = Path.Join(folder, AssetBundleDir);
            if (Directory.Exists(bundles))
                Directory.Delete(bundles, recursive: true);
        }
        catch (Exception e)
        {
            Fail(e);
        }
    }

    // Most starts find what an earlier one has copied. They need no room on the disk.
    private bool IsExtracted()
    {
        try
        {
            var folder = OwnFolders.Readable(PathTool.PersistencePath_RES);
            // RecoverFiles has run by now. A mark that is still there makes the folder count as
            // not extracted, so it is cleared and copied anew.
            if (File.Exists(Path.Join(folder, StagedFiles.Mark)))
                return false;

            var listed = new HashSet<string>();
            foreach (var file in extractFileList)
            {
                // The set compares exact text. GetFullPath brings the separators of a listed name
                // into the platform's form, so that it can equal a path from Directory.GetFiles.
                var copy = Path.GetFullPath(Path.Join(folder, file));
                listed.Add(copy);
                if (!File.Exists(copy) || !IsSame(Path.Join(App.PackageFolder, file), copy))
                    return false;
            }

            // Any other bundle is of an update that no longer counts.
            var bundles = Path.Join(folder, AssetBundleDir);
            // No bundle folder is fine here, since the listed files were checked above. A single
            // bundle that is not in the list gives false, and ExtractAll then deletes and copies
            // everything.
            return !Directory.Exists(bundles)
                || Array.TrueForAll(Directory.GetFiles(bundles, "*", SearchOption.AllDirectories), listed.Contains);
        }
        catch (Exception e) when (StoredFile.IsFault(e))
        {
            // A fault while comparing is no failure of the start: it only leads to a fresh copy.
            return false;
        }
    }

    /// <summary>
    /// Lengths are compared first, so files of different size are never read. Files of equal size
    /// are both read whole into memory.
    /// </summary>
    private static bool IsSame(string file, string other) =>
        new FileInfo(file).Length == new FileInfo(other).Length
        && File.ReadAllBytes(OwnFolders.Readable(file)).AsSpan().SequenceEqual(File.ReadAllBytes(OwnFolders.Readable(other)));

    private static void RecoverFiles()
    {
        try
        {
            StagedFiles.Recover(PathTool.PersistencePath_RES);
        }
        catch (Exception e)
        {
            // The game may well start with what is there, and the next start tries again.
            Repo.LogException(e);
        }
    }

    private IEnumerator LoadStreamingGameVersion()
    {
        using var request = RequestPackaged(VersionFile.Name);
        yield return request;

        // There are two ways to fail: the request has an error, or its text holds no version and
        // ReadPackaged gives null.
        if (request.Error is { } error)
            Fail("Load streaming game version failed", error, VersionFile.Name);
        else if (VersionFile.ReadPackaged(request.Text) is { } version)
            streamingGameVersion = version;
        else
            SetFailed();
    }

    private void LoadPersistentGameVersion()
    {
        var path = Path.Join(PathTool.PersistencePath_RES, VersionFile.Name);
        if (Repo.IsInit)
            Repo.Log("Load: " + path);

        try
        {
            // Null does not fail the start. A blank version takes its place, and ExtractInternal
            // asks for Valid before it compares.
            persistentGameVersion = VersionFile.Read(path) ?? new ClientVersion();
        }
        catch (Exception e)
        {
            Fail(e);
        }
    }

    private IEnumerator LoadExtractFileList()
    {
        using var request = RequestPackaged(ExtractFile);
        yield return request;

        // Names must be parted by "\r\n"; a lone "\n" would stay inside a name. Blank lines are
        // dropped, so an empty list is valid and copies nothing.
        if (request.Error is { } error)
            Fail("Load extract file list failed", error, ExtractFile);
        else
            extractFileList = request.Text.Split("\r\n", StringSplitOptions.RemoveEmptyEntries);
    }

    private IEnumerator LoadExtractFile()
    {
        SetProgressTip(LanguageInternal.String(BuiltInText.CheckingFiles), true);
        SetVersionNum(LanguageInternal.String(BuiltInText.Version));
        // Stops at the first failure. Files copied until then stay, and the next start finds the
        // set incomplete through IsExtracted.
        for (var i = 0; i < extractFileList.Length && !HasError; i++)
        {
            var file = extractFileList[i];
            using var request = RequestPackaged(file);
            yield return request;

            if (request.Error is { } error)
                Fail("Extract file failed", error, file);
            else
                WritePersistentFile(file, request.Bytes);

            // Copying moves the bar from 0.2 to 0.3. With 4 files, the second (i = 1) gives 0.2 +
            // 0.025 * 2 = 0.25. The length cannot be zero inside the loop.
            if (!HasError)
                SetProgress(0.2f + 0.1f / extractFileList.Length * (i + 1));
        }
    }

    private static WebRequest RequestPackaged(string file) =>
        OwnFolders.Request(AddressOf(file), UpdateSettings.LargestFile);

    private static string AddressOf(string file) => ResourceBundleManager.GetStreamingContentPath() + file;

    private void Fail(string what, string error, string file)
    {
        SetFailed();
        Repo.LogErrorFormat("{0}, error : {1}, file : {2}", what, error, AddressOf(file));
    }

    private void Fail(Exception e)
    {
        SetFailed();
        Repo.LogError(e.ToString());
    }
}
