/*
 * Loads and saves the version file and the update list, and turns I/O and access errors into a log
 * line and a false result. The steps of a run use the same methods: CheckVersion and Compare load
 * through them, and Install saves the version. Packaged files on a phone are read by request,
 * others from disk, while the formats are left to VersionFile and UpdateList.
 */
namespace Meridel;

// The version file and the list of files, as scripts read and write them too.
public sealed partial class ResourceUpdateManager
{
    /// <summary>One file of the list.</summary>
    public sealed class UpdateInfo
    {
        /// <summary>
        /// The path is relative to the resource folder. With m_nUsedMd5Hash above 0 the hash is the
        /// file's MD5, else the bundle's hash as 32 lower-case hex digits. A line ending in
        /// "1200,1,0" means 1200 bytes, checked by MD5, not compressed.
        /// </summary>
        public string m_strPath = "", m_strHashString = "";
        public int m_nSize, m_nUsedMd5Hash, m_nCompressed;

        public UpdateInfo(string strPath, string strHashString, int nSize, int nUsedMd5Hash, int nCompressed) =>
            Set(strPath, strHashString, nSize, nUsedMd5Hash, nCompressed);

        public void Set(string strPath, string strHashString, int nSize, int nUsedMd5Hash, int nCompressed)
        {
            m_strPath = strPath;
            m_strHashString = strHashString;
            m_nSize = nSize;
            m_nUsedMd5Hash = nUsedMd5Hash;
            m_nCompressed = nCompressed;
        }
    }

    /// <summary>True when there is a version, valid or not.</summary>
    public bool LoadAssetsReversionInfo(string strPath, out ClientVersion? cAppVersion)
    {
        // Stays null when the read throws. Since true does not mean valid, CheckVersion tests
        // Valid itself.
        cAppVersion = null;
        try
        {
            cAppVersion = IsPackagedOnPhone(strPath)
                ? VersionFile.ReadPackaged(ReadPackaged(strPath))
                : VersionFile.Read(strPath);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Repo.LogError(e.Message);
        }

        return cAppVersion is not null;
    }

    public bool SaveAssetsReversionInfo(string? strPath, ClientVersion? cAppVersion) =>
        cAppVersion is not null && Save(strPath, path => VersionFile.Write(path, cAppVersion));

    /// <summary>True when the list could be read, whatever is in it.</summary>
    public bool LoadUpdateFileInfo(string? strPath, ref Dictionary<string, UpdateInfo> cInfoList)
    {
        if (string.IsNullOrEmpty(strPath) || cInfoList is null)
            return false;

        // UpdateList.Read keeps the first entry of a path, so without this old entries would win
        // over the new ones. After a failed read the map is empty.
        cInfoList.Clear();
        try
        {
            var isPackaged = IsPackagedOnPhone(strPath);
            if (!isPackaged && !File.Exists(OwnFolders.Readable(strPath)))
                return false;

            UpdateList.Read(isPackaged ? ReadPackaged(strPath) : File.ReadAllText(OwnFolders.Readable(strPath)), cInfoList);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Repo.LogError(e.Message);
            return false;
        }
    }

    public bool SaveUpdateFileInfo(string? strPath, List<UpdateInfo>? cInfoList) =>
        cInfoList?.Count > 0 && Save(strPath, path => AtomicFile.Write(OwnFolders.Replaceable(path), UpdateList.Write(cInfoList)));

    /// <summary>
    /// Other exceptions than these two pass through to the caller. A full disk is also noted in
    /// IsDiskFull, which stays set until Start.
    /// </summary>
    private bool Save(string? path, Action<string> write)
    {
        if (string.IsNullOrEmpty(path))
            return false;

        try
        {
            write(path);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            IsDiskFull |= StoredFile.IsDiskFull(e);
            LogInit(e.Message);
            return false;
        }
    }

    // These files have addresses and no paths.
    private static bool IsPackagedOnPhone(string path) =>
        path.StartsWith(ResourceDownloadManager.LOCAL_URL_PREFIX_JAR, StringComparison.Ordinal);

    /// <summary>
    /// Blocks the calling thread until the answer is there. An error becomes an IOException, which
    /// both loaders catch.
    /// </summary>
    private static string ReadPackaged(string address)
    {
        using var request = OwnFolders.Request(address, UpdateSettings.LargestList);
        request.WaitHere();
        return request.Error is null ? request.Text : throw new IOException(request.Error);
    }
}
