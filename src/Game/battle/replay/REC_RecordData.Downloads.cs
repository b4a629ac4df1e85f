using System.Collections;

namespace Meridel;

// Single replays from the server: its copies of the player's own battles, and those that others have shared.
public sealed partial class REC_RecordData
{
    private const string m_battleReportServerDir = "CombatShared", m_selfSportServerDir = "SportCombat";
    private const int OnDevice = 1, NotFetched = 2, NotUnpacked = 3; // how the request for a shared replay ends

    private string m_strBaseServerUrl = "";
    private bool mIsSelfSportFinished = true;
    private readonly HashSet<string> _sharedUnderWay = [];

    /// <summary>Hears how each request for a shared replay ends.</summary>
    public VoidDelegate? OnDownEvent = (_, _, _) => { };

    /// <param name="result">1 it is on the device, 2 it was not fetched, 3 it could not be unpacked.</param>
    public delegate void VoidDelegate(int openType, string key, int result);

    /// <summary>Empty, or with "/" at its end.</summary>
    public string BaseServerUrl
    {
        get => m_strBaseServerUrl;
        set => m_strBaseServerUrl = value switch
        {
            null or "" => "",
            [.. var address, '/' or '\\'] => address + "/",
            _ => value + "/",
        };
    }

    /// <summary>Replaces the replays of battles that the player has seen only in part.</summary>
    public void NotifyDownSelfSportRec()
    {
        if (m_NeedDowndList.Count > 0 && mIsSelfSportFinished)
            Game.Instance!.Run(FetchOwn());
    }

    /// <summary>True when a download has begun. <see cref="OnDownEvent"/> hears the result in any case.</summary>
    public bool StartDownShareBattleReportFile(int openType, string fileName)
    {
        var key = KeyOf(fileName);
        if (CopyPath(key, isGlobal: true) is not { } copy || PathOf(GetRecordFileName(key, false), isGlobal: true) is not { } replay)
        {
            OnDownEvent?.Invoke(openType, key, NotFetched);
            return false;
        }

        var hasCopy = File.Exists(copy);
        if (hasCopy)
            m_recordNameList.TryAdd(key, key);

        if (File.Exists(replay))
        {
            OnDownEvent?.Invoke(openType, key, OnDevice);
            return false;
        }

        Game.Instance!.Run(FetchSharedInTurn(openType, fileName, copy, replay));
        return !hasCopy;
    }

    /// <summary>Writes a file below the folder of replays, whole or not at all.</summary>
    public void WritePersistentFile(string path, byte[] bytes)
    {
        var root = PathTool.PersistencePath_REC;
        if (!Store(PathBelow(root, Path.GetRelativePath(root, path).Replace(Path.DirectorySeparatorChar, '/')), bytes))
            SetFailed();
    }

    private IEnumerator FetchOwn()
    {
        mIsSelfSportFinished = false;
        var root = Utility.GetUserRootPath(isGlobal: false);
        try
        {
            foreach (var key in m_NeedDowndList.ToArray())
                yield return FetchOwn(root, key);
        }
        finally
        {
            mIsSelfSportFinished = true;
        }
    }

    // Meanwhile another player may sign in, and a newer battle may push this one out of the list.
    private IEnumerator FetchOwn(string root, string key)
    {
        bool IsWanted() => root == Utility.GetUserRootPath(isGlobal: false) && m_NeedDowndList.Contains(key);

        if (!IsWanted() || CopyPath(key) is not { } copy || PathOf(GetRecordFileName(key, false), false) is not { } replay)
            yield break;

        var address = AddressOf(m_strBaseServerUrl, $"{m_selfSportServerDir}/{key}{ReplayFile.Extension}");
        using var request = OwnFolders.Request(address);
        yield return request;

        if (!IsWanted())
            yield break;

        ForgetCopy();
        if (!Store(copy, request, address))
        {
            // Any other failure may pass: the next call tries again.
            if (request.Status == 404)
                StopWanting(key);

            yield break;
        }

        var unpacking = new ReplayUnpacking(copy, replay);
        yield return unpacking;

        if (unpacking.Fault is { } fault)
        {
            Repo.LogError(fault);
            yield break;
        }

        Repo.Log($"Copy and decompress file succeed.inputFilePath:{copy},outputFilePath:{replay}");
        m_recordNameList.TryAdd(key, key);
        if (IsWanted())
            StopWanting(key);
    }

    private void StopWanting(string key)
    {
        Repo.Log($"set NeedDown=false: {key}");
        m_NeedDowndList.Remove(key);
        m_recordList.GetValueOrDefault(key)?.WriteBoolean(false);
        SaveRecordList();
    }

    // Two requests at once would write the same files. The later one waits, and finds them there.
    private IEnumerator FetchSharedInTurn(int openType, string fileName, string copy, string replay)
    {
        while (!_sharedUnderWay.Add(replay))
            yield return null;

        try
        {
            if (File.Exists(replay))
                OnDownEvent?.Invoke(openType, KeyOf(fileName), OnDevice);
            else
                yield return FetchShared(openType, fileName, copy, replay);
        }
        finally
        {
            _sharedUnderWay.Remove(replay);
        }
    }

    private IEnumerator FetchShared(int openType, string fileName, string copy, string replay)
    {
        var key = KeyOf(fileName);
        if (!File.Exists(copy))
        {
            var address = AddressOf(m_strBaseServerUrl, $"{m_battleReportServerDir}/{fileName}");
            using var request = OwnFolders.Request(address);
            yield return request;

            if (!Store(copy, request, address))
            {
                OnDownEvent?.Invoke(openType, key, NotFetched);
                yield break;
            }
        }

        var unpacking = new ReplayUnpacking(copy, replay);
        yield return unpacking;

        if (unpacking.Fault is { } fault)
            Warn(fault);
        else
            m_recordNameList.TryAdd(key, key);

        OnDownEvent?.Invoke(openType, key, unpacking.Fault is null ? OnDevice : NotUnpacked);
    }

    private static string AddressOf(string server, string name) =>
        server + string.Join('/', Array.ConvertAll(name.Split('/'), Uri.EscapeDataString));

    private bool Store(string copy, WebRequest request, string address)
    {
        if (request.Error is null)
            return Store(copy, request.Bytes);

        HasError = true;
        return Warn($"Load battle report file failed, error : {request.Error}, file : {address}");
    }

    private bool Store(string? path, byte[] bytes)
    {
        if (path is null)
            return false;

        try
        {
            AtomicFile.Write(OwnFolders.Replaceable(path), bytes);
            return true;
        }
        catch (Exception e) when (IsFileFault(e))
        {
            HasError = true;
            Repo.LogError($"{path} not written: {e.Message}");
            return false;
        }
    }
}
