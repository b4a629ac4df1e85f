using System.Collections;

namespace Meridel;

/// <summary>Fetches files, of a list one after the other. Each appears at its place when it is complete.</summary>
public sealed class ResourceDownloadManager
{
    public const string LOCAL_URL_PREFIX = "file://";
    public const string LOCAL_URL_PREFIX_WIN = "file:///";

    /// <summary>Of files inside a phone's package.</summary>
    public const string LOCAL_URL_PREFIX_JAR = "jar:file://";

    private const string SaveFailed = "Save file failed!";

    public delegate void OnUpdateDownloadProgress(string strUrl, string strSave, int nCurrent, int nMax, float fProgress);
    public delegate void OnFinishDownload(string strUrl, string strSave, string strErrMsg, bool bSuccess);
    public delegate void OnFinishDownloadList(bool bSuccess);

    public static ResourceDownloadManager Instance { get; } = new();

    /// <summary>The last file has found no room.</summary>
    internal bool IsDiskFull { get; private set; }

    /// <summary>What stands before the path of a local file in an address.</summary>
    public string LocalUrlPrefix => App.Platform == Platform.Windows ? LOCAL_URL_PREFIX_WIN : LOCAL_URL_PREFIX;

    /// <summary>Saves below the folder of the game's files and nowhere else.</summary>
    public void StartDownloadFile(string? strUrl, string? strSave, OnUpdateDownloadProgress? cProgress, OnFinishDownload? cFinish)
    {
        if (!string.IsNullOrEmpty(strUrl) && !string.IsNullOrEmpty(strSave))
            Game.Instance!.Run(Fetch(strUrl, strSave, 1, 1, cProgress, cFinish));
    }

    /// <summary>A file that fails does not stop the others; only its own call tells of it.</summary>
    public void StartDownloadFile(
        List<string> aUrls, List<string> aSaves,
        OnUpdateDownloadProgress? cProgress, OnFinishDownload? cFinish, OnFinishDownloadList? cFinishList)
    {
        if (aUrls.Count > 0 && aUrls.Count == aSaves.Count)
            Game.Instance!.Run(FetchAll(aUrls, aSaves, cProgress, cFinish, cFinishList));
    }

    public void Release() { }

    internal IEnumerator Fetch(
        string url, string save, int number, int count, OnUpdateDownloadProgress? progress, OnFinishDownload? finish, long? largest = null)
    {
        if (!SafePath.IsInside(App.LiveFolder, save)) // addresses and names may come from a server
        {
            finish?.Invoke(url, save, SaveFailed, false);
            yield break;
        }

        using var request = OwnFolders.Request(url, largest ?? UpdateSettings.LargestFile, save);
        while (!request.IsDone)
        {
            progress?.Invoke(url, save, number, count, request.Progress);
            yield return null;
        }

        if (request.Error is null)
            progress?.Invoke(url, save, number, count, request.Progress);

        IsDiskFull = request.IsDiskFull;
        if (request.HasSaveFailed)
            Repo.LogError(request.Error!);

        finish?.Invoke(url, save, request.HasSaveFailed ? SaveFailed : request.Error ?? "", request.Error is null);
    }

    private IEnumerator FetchAll(
        List<string> urls, List<string> saves,
        OnUpdateDownloadProgress? progress, OnFinishDownload? finish, OnFinishDownloadList? finishList)
    {
        for (var i = 0; i < urls.Count; i++)
            yield return Fetch(urls[i], saves[i], i + 1, urls.Count, progress, finish);

        finishList?.Invoke(true);
    }
}
