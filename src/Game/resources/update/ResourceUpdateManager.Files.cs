/*
 * Takes an update run from choosing files to emptying the cache. ChooseFiles, called by Compare,
 * fills _new with what must be installed and m_aDownloadFileList with the part of it that the
 * cache lacks. Run then goes through FetchFiles, CopyFiles, UnpackFiles, Validate, Install and
 * DeleteCache in that order and stops once one of them has called Fail. The steps before Install
 * write beside the installed files and not over them. Long work goes to another thread through
 * Aside, which brings its exceptions back into the run.
 */
using System.Collections;
using static Meridel.UpdateFailedReason;
using static Meridel.UpdateStatus;

namespace Meridel;

// The way of the new files: from the server to the cache, from there beside the old ones, and then into their places.
public sealed partial class ResourceUpdateManager
{
    private const int MostFailures = 3; // in a row: then the server is gone

    private readonly List<UpdateInfo> m_aDownloadFileList = [];
    private readonly List<UpdateInfo> _new = []; // those of an earlier run too
    /// <summary>
    /// A long, as the sizes can add up to more than an int holds: 3,000,000,000 bytes come out of
    /// TotalDownloadFileSize as 2,147,483,647.
    /// </summary>
    private long m_nTotalDownloadSize;

    /// <summary>Bytes.</summary>
    public int TotalDownloadFileSize => (int)Math.Min(m_nTotalDownloadSize, int.MaxValue);

    /// <summary>0 to 1.</summary>
    public float CurDownloadFileProgress { get; private set; }

    public int CurCopyFileCount { get; private set; }
    public int TotalCopyFileCount { get; private set; }
    public int CurDecompressFileCount { get; private set; }
    public int TotalDecompressFileCount { get; private set; }
    public int CurValidateFileCount { get; private set; }
    public int TotalValidateFileCount { get; private set; }

    /// <summary>
    /// The same relative path serves for each place: "AssetBundle/AssetBundle" is cached as
    /// ResourcesUpdate/AssetBundle/AssetBundle in the live folder, and its staged name is derived
    /// from the installed one.
    /// </summary>
    private static string Installed(string path) => Path.Join(PathTool.PersistencePath_RES, path);
    private static string Staged(string path) => StagedFiles.PathOf(Installed(path));
    private static string Cached(string path) => Path.Join(App.LiveFolder, NAME_LOCAL_CACHE_DATA_DIR, path);
    /// <summary>
    /// An installed file hides the packaged one. When neither exists the package path comes back,
    /// so callers must cope with a missing file.
    /// </summary>
    private static string Find(string path) => File.Exists(Installed(path)) ? Installed(path) : Path.Join(App.PackageFolder, path);

    /// <summary>
    /// Leaves the cache folder alone, where the next run looks for what this one fetched.
    /// ChooseFiles adds to the lists and the sum without clearing them, so Start must come before
    /// each new StartCheckAssetsVersion.
    /// </summary>
    private void ForgetFiles()
    {
        m_cServerUpdateInfo.Clear();
        m_aDownloadFileList.Clear();
        _new.Clear();
        m_nTotalDownloadSize = 0;
        CurDownloadFileProgress = 0;
        CurCopyFileCount = TotalCopyFileCount = 0;
        CurDecompressFileCount = TotalDecompressFileCount = 0;
        CurValidateFileCount = TotalValidateFileCount = 0;
    }

    /// <summary>
    /// Runs on the worker thread. Of ten entries, say five are settled by the installed list or the
    /// file in use, and two more are right in the cache: then _new gets five and the download list
    /// three.
    /// </summary>
    private void ChooseFiles(Dictionary<string, UpdateInfo> installed, UpdateCheck check)
    {
        foreach (var (path, entry) in m_cServerUpdateInfo)
        {
            // These two end the update and come with it anyway.
            if (path is NAME_VERSION_FILE_NAME or NAME_UPDATE_FILE_NAME)
                continue;

            if (installed.TryGetValue(path, out var old) && old.m_strHashString == entry.m_strHashString)
                continue;

            // The list may be lost. What is still as it was packaged, the server does not even have.
            if (check.IsRight(entry, Find(path)))
                continue;

            _new.Add(entry);
            if (check.IsRight(entry, Cached(path)))
                continue;

            // The manifest goes ahead of what is already listed. UpdateCheck compares bundles with
            // the manifest, so new bundles fetched before it would not be recognised by the next
            // run.
            m_aDownloadFileList.Insert(path == NAME_ASSET_BUNDLE_MANIFEST_UPDATE ? 0 : m_aDownloadFileList.Count, entry);
            m_nTotalDownloadSize += entry.m_nSize;
        }
    }

    private IEnumerator FetchFiles()
    {
        LogInit(
            m_aDownloadFileList.Count > 0
                ? "Have files need to download!"
                : "Have files need to download and already downloaded, need to copy and validate!");
        CurUpdateStatus = US_DOWNLOAD_FILE_LIST;
        var needed = 2 * m_nTotalDownloadSize; // in the cache and beside the old files
        // Where the free space is unknown the download is tried all the same. For 300 MB to fetch,
        // 600 MB must be free; exactly that much is enough.
        if (FreeSpace() is { } free && free < needed)
        {
            IsDiskFull = true;
            Fail(UFR_DOWNLOAD_FILE_LIST_FAILED, $"Download update files failed! They need {needed} bytes, {free} are free");
            yield break;
        }

        var failures = 0;
        for (var i = 0; i < m_aDownloadFileList.Count; i++)
        {
            var path = m_aDownloadFileList[i].m_strPath;
            yield return ResourceDownloadManager.Instance.Fetch(
                ServerBaseUrl + path, Cached(path), i + 1, m_aDownloadFileList.Count, ShowProgress, Finished);
            // Two failures and then a success set the count back to 0, and the run goes on. A
            // plain file missed that way is passed over by Copy and reported by Validate.
            if (failures == MostFailures || IsDiskFull)
            {
                Fail(UFR_DOWNLOAD_FILE_LIST_FAILED, "Download update files failed!");
                yield break;
            }
        }

        CurDownloadFileProgress = 1;
        LogInit("All update files download ok.");

        // The number counts from 1: the third of four files, half done, gives (3 - 1 + 0.5) / 4 =
        // 0.625. Files weigh the same whatever their size.
        void ShowProgress(string url, string save, int number, int count, float progress) =>
            CurDownloadFileProgress = (number - 1 + progress) / count;

        // After one that fails the others are fetched all the same: the next run has less to do then.
        void Finished(string url, string save, string error, bool isThere)
        {
            failures = isThere ? 0 : failures + 1;
            if (isThere)
                return;

            IsDiskFull |= ResourceDownloadManager.Instance.IsDiskFull;
            Repo.LogError($"Download file failed: {url} - {error}");
        }
    }

    /// <summary>
    /// Stages the entries that are not compressed; UnpackFiles takes the others from the same list.
    /// An exception in here ends the run through Watch, with UFR_SAVE_UPDATE_INFO_FAILED.
    /// </summary>
    private IEnumerator CopyFiles()
    {
        CurUpdateStatus = US_COPY_FILES;
        TotalCopyFileCount = _new.Count;
        yield return null;

        yield return Aside(() =>
        {
            foreach (var entry in _new)
            {
                if (entry.m_nCompressed > 0)
                    continue;

                Copy(entry.m_strPath);
                CurCopyFileCount++;
            }
        });
    }

    private IEnumerator UnpackFiles()
    {
        var failed = 0;
        var order = new LzmaCompression.ThreadParam
        {
            m_eProcessType = LzmaCompression.ProcessType.PT_DECOMPRESS,
            m_cFileProgress = Count,
        };
        foreach (var entry in _new)
        {
            if (entry.m_nCompressed > 0)
                order.AddFileInfo(Cached(entry.m_strPath), Staged(entry.m_strPath));
        }

        TotalDecompressFileCount = order.m_aFilesPath.Count;
        if (TotalDecompressFileCount > 0)
        {
            CurUpdateStatus = US_DECOMPRESS_FILES;
            LogInit("Begin to decompress download files...");
            yield return Aside(() => LzmaCompression.ProcessFileListLzma(order));
        }

        CurUpdateStatus = US_COPY_DECOMPRESS_FILES_OK;
        yield return null;

        IsDiskFull |= order.IsDiskFull;
        // Read once Aside has ended. One bad file is enough to fail the run, and Fail then
        // replaces the OK status set above.
        if (failed > 0)
            Fail(UFR_DECOMPRESS_FILE_LIST_FAILED, "Copy and decompress file failed.");
        else
            LogInit("Copy and decompress file ok.");

        void Count(string input, string output, int number, int count, LZMA_RESULT result, bool isLast)
        {
            CurDecompressFileCount = number;
            if (result != LZMA_RESULT.LR_OK)
                failed++;
        }
    }

    /// <summary>
    /// Checks the staged files and not the cached ones, so that faults of copying and unpacking
    /// show too. An unchanged manifest is not in _new, and then the one in use is the measure.
    /// </summary>
    private IEnumerator Validate()
    {
        CurUpdateStatus = US_VALIDATE_FILES;
        TotalValidateFileCount = _new.Count;
        yield return null;

        var isNew = _new.Exists(e => e.m_strPath == NAME_ASSET_BUNDLE_MANIFEST_UPDATE);
        if (LoadManifest(isNew ? Staged(NAME_ASSET_BUNDLE_MANIFEST_UPDATE) : Find(NAME_ASSET_BUNDLE_MANIFEST_UPDATE)) is not { } manifest)
        {
            Fail(UFR_LOAD_AB_MANIFEST_NEW_FAILED, "Can not load local new asset bundle manifest when validate download files!");
            yield break;
        }

        var wrong = new List<string>();
        yield return Aside(() =>
        {
            var check = new UpdateCheck(manifest);
            foreach (var entry in _new)
            {
                // Goes on after a wrong file so that the message can name the others as well.
                if (!check.IsRight(entry, Staged(entry.m_strPath)))
                    wrong.Add(entry.m_strPath);

                CurValidateFileCount++;
            }
        });

        if (wrong.Count > 0)
            Fail(UFR_VALIDATE_FILE_LIST_FAILED, "Some files are failed to download! See below:\n" + string.Join('\n', wrong));
    }

    /// <summary>
    /// EndWithoutFiles calls this too, with _new empty: then the list and the version are what is
    /// put in place.
    /// </summary>
    private IEnumerator Install()
    {
        CurUpdateStatus = US_SAVE_UPDATE_INFO;
        yield return null;
        LogInit("SaveDownloadUpdateInfoFile ServerAppVersion = " + ServerAppVersion!.AppVersion);
        if (!SaveAssetsReversionInfo(Staged(NAME_VERSION_FILE_NAME), ServerAppVersion))
        {
            Fail(UFR_SAVE_UPDATE_INFO_FAILED, "Write assets reversion failed!");
            yield break;
        }

        yield return Aside(() =>
        {
            // The version comes last: until then the update counts as not done.
            Copy(NAME_UPDATE_FILE_NAME);
            // ChooseFiles keeps these last two names out of _new, so they are not listed twice.
            StagedFiles.TakePlaces(
                PathTool.PersistencePath_RES, [.. _new.ConvertAll(e => e.m_strPath), NAME_UPDATE_FILE_NAME, NAME_VERSION_FILE_NAME]);
        });
        // Not reached when TakePlaces throws, so the new version is not announced for files that
        // are not in place.
        PatchList.Instance.Version = ServerAppVersion.Numbers;
        LogInit("Save version info ok.");
    }

    private IEnumerator DeleteCache()
    {
        CurUpdateStatus = US_DELETE_CACHE_DIR;
        yield return null;
        try
        {
            FileUtility.DeleteAllInDirectory(Cached(""));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The new resources are in place all the same.
            Repo.LogWarning($"Update cache not emptied: {e.Message}");
            // Set without Fail: Finish still makes the status US_UPDATE_OK, so HasError stays
            // false although there is a reason.
            CurFailedReason = UFR_DELETE_CACHE_DIR_FAILED;
        }

        Finish("Update assets data ok!");
    }

    // Null where the system does not tell, as for a folder on another Windows machine.
    private static long? FreeSpace()
    {
        try
        {
            return new DriveInfo(App.LiveFolder).AvailableFreeSpace;
        }
        catch (Exception e) when (e is ArgumentException || StoredFile.IsFault(e))
        {
            return null;
        }
    }

    // One that could not be fetched is missed when all are validated.
    private static void Copy(string path)
    {
        if (!File.Exists(Cached(path)))
            return;

        // A plain copy would write through a link of that name.
        using var source = File.OpenRead(OwnFolders.Readable(Cached(path)));
        using var target = new AtomicFile(OwnFolders.Replaceable(Staged(path)));
        source.CopyTo(target.Stream);
        target.Commit(flush: false);
    }
}
