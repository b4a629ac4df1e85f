using System.Collections;
using System.Globalization;

namespace Meridel;

// The battles that the server offers to watch. A run fetches their list, deletes the replays that have left it, and
// fetches those that are new. There is one run at a time; it keeps the folder and the names that it began with.
// A line of the list is a file name of at least eight fields between "_", the first of them the replay's version.
public sealed partial class REC_RecordData
{
    private const string NAME_LOCAL_CACHE_DATA_DIR = "WatchBattle";
    private const string LineEnd = "\r\n";
    private const float Glance = 0.1f; // seconds between two looks at what a routine waits for
    private const int MostListed = 100; // replays, however long a stranger's list is

    private string m_recordFile = "filelist_1.assets"; // the list, here and on the server
    private List<string> m_recordFileList = []; // its lines that this client can play
    private Action? m_downloadFinishCallBack;

    /// <summary>Seconds between two runs.</summary>
    public int IntervalTime { get; set; }

    public ushort MainVersion { get; set; }
    public ushort SubVersion { get; set; }
    public int NumericalVersion { get; set; }

    /// <summary>Runs may begin.</summary>
    public bool CombatFileSave { get; set; }

    /// <summary>The run fetches no further replay.</summary>
    public bool Canceled { get; set; }

    /// <summary>No run is under way.</summary>
    public bool IsFinished { get; set; }

    public bool HasError { get; set; }

    /// <summary>Goes on until another one takes its place.</summary>
    internal Routine? Refresh { get; private set; }

    private static string DownloadFolder => $"{NAME_LOCAL_BASE_DATA_DIR}/{m_recoredFolderName}/";

    private bool MayRun => IsFinished && CombatFileSave;

    /// <summary>A run now, and one at every full period of the day.</summary>
    public void NotifyDownloadRecord()
    {
        if (m_strBaseServerUrl.Length == 0 || IntervalTime <= 0)
            return;

        if (Refresh is { IsDone: false })
            Refresh.Stop();
        else
            IsFinished = true;

        StartDownloadRecord();
        var game = Game.Instance!;
        var firstDelay = SecondsToRefresh(TimeProvider.System.GetLocalNow().TimeOfDay);
        Refresh = game.Repeat(game.StartDownloadRecord, firstDelay, IntervalTime);
    }

    /// <summary>A run, as soon as it may begin.</summary>
    public void StartDownloadRecord() => Game.Instance!.Run(RunInTurn());

    public void DownloadRecord()
    {
        if (m_strBaseServerUrl.Length > 0)
            Game.Instance!.Run(FetchListed(m_strBaseServerUrl, DownloadFolder, m_recordFile));
        else
            EndRun(hasFailed: true);
    }

    public void SetDownLoadFolderName(string folderName)
    {
        if (PathOf($"{NAME_LOCAL_BASE_DATA_DIR}/{folderName}", isGlobal: true) is null)
            return;

        m_recoredFolderName = folderName;
        m_recordFile = folderName + ".assets";
    }

    /// <summary>Turns to the list of that name. The callback hears of the end of every run from now on.</summary>
    public void StartDownLoadReport(string folderName, Action? callBack)
    {
        SetDownLoadFolderName(folderName);
        Canceled = true;
        m_downloadFinishCallBack = callBack;
        StartDownloadRecord();
    }

    /// <summary>The keys of the list.</summary>
    public List<string> GetWatchBattleRecordlist() => m_recordFileList.ConvertAll(line => KeyOf(line.Replace(DownloadFolder, "")));

    public void AddWatchRecordHeader(string skey) => AddHeader(skey, GetRecordFileName(skey, isGlobal: true));

    /// <summary>Deletes the replays of the last list that are not among these lines.</summary>
    public void DeleteUnusedRecordFile(List<string> files) => DeleteUnlisted(DownloadFolder, m_recordFile, files);

    public void SetFailed() => HasError = IsFinished = true;

    internal int SecondsToRefresh(TimeSpan timeOfDay) => IntervalTime - (int)timeOfDay.TotalSeconds % IntervalTime;

    private IEnumerator RunInTurn()
    {
        while (!MayRun)
            yield return Wait.RealSeconds(Glance);

        Canceled = HasError = IsFinished = false;
        DownloadRecord();
    }

    private IEnumerator FetchListed(string server, string folder, string listFile)
    {
        var address = AddressOf(server, listFile);
        using var list = OwnFolders.Request(address);
        yield return list;

        if (list.Error is not null)
        {
            Warn($"Load record file list failed, error : {list.Error}, file : {address}");
            EndRun(hasFailed: true);
            yield break;
        }

        var lines = TakeLines(list.Text, folder);
        DeleteUnlisted(folder, listFile, lines);
        m_recordFileList = lines;

        // Before the replays: a later run finds here what to delete, wherever this one is cut off.
        Store(PathOf(folder + listFile, isGlobal: true), list.Bytes);
        foreach (var line in lines)
        {
            yield return FetchLine(server, folder, line);
            if (Canceled)
                break;
        }

        EmptyCache();
        EndRun(hasFailed: false);
    }

    // What fails is still missing at the next run, and is tried again then.
    private IEnumerator FetchLine(string server, string folder, string line)
    {
        var cached = PathBelow(PathTool.PersistencePath_REC, $"{NAME_LOCAL_CACHE_DATA_DIR}/{line}");
        if (cached is null || PathOf(folder + line, isGlobal: true) is not { } replay || File.Exists(replay))
            yield break;

        if (!File.Exists(cached))
        {
            var address = AddressOf(server, line);
            using var request = OwnFolders.Request(address);
            while (!request.IsDone && !Canceled)
                yield return null;

            if (Canceled)
                yield break;

            if (request.Error is not null)
                Warn($"Extract record file failed, error : {request.Error}, file : {address}");

            if (request.Error is not null || !Store(cached, request.Bytes))
                yield break;
        }

        var unpacking = new ReplayUnpacking(cached, replay);
        yield return unpacking;

        if (unpacking.Fault is { } fault)
            Warn(fault);
        else
            AddHeader(KeyOf(line), folder + line);
    }

    private void EndRun(bool hasFailed)
    {
        HasError = hasFailed;

        // The callback of a failed run finds the store free, and may begin the next; that of a good one finds it still busy.
        IsFinished = hasFailed;
        try
        {
            m_downloadFinishCallBack?.Invoke();
        }
        finally
        {
            if (!hasFailed)
                IsFinished = true;
        }
    }

    // The lines that this client can play.
    private List<string> TakeLines(string list, string folder)
    {
        var lines = new List<string>();
        foreach (var line in LinesOf(list))
        {
            if (line.Split('_') is not [var version, var time, _, _, _, _, var first, { Length: >= 4 } second, ..])
                continue;

            if (!CanPlay(version) || PathOf(folder + line, isGlobal: true) is null)
                continue;

            lines.Add(line);
            m_recordNameList.TryAdd($"{first}_{second[..^ReplayFile.Extension.Length]}_{time}", line);
        }

        return lines;
    }

    private bool CanPlay(string version) =>
        int.TryParse(version, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number)
        && (ushort)(number >> 16) == MainVersion
        && (ushort)number <= SubVersion;

    // The newest stand at the end.
    private static string[] LinesOf(string list)
    {
        var lines = list.Split(LineEnd, StringSplitOptions.RemoveEmptyEntries);
        return Array.ConvertAll(lines[Math.Max(0, lines.Length - MostListed)..], line => line.Replace("\r", "").Replace("\n", ""));
    }

    private void AddHeader(string key, string name)
    {
        if (ReadHeader(name, isGlobal: true) is { } header)
            SetValue(key, header);
    }

    private void DeleteUnlisted(string folder, string listFile, List<string> lines)
    {
        var kept = new HashSet<string>(lines);
        foreach (var line in m_recordFileList.Count > 0 ? [.. m_recordFileList] : StoredLines(folder + listFile))
        {
            if (line.Length < 2 || kept.Contains(line) || PathOf(folder + line, isGlobal: true) is not { } path)
                continue;

            if (Repo.IsUI)
                Repo.Log(ELogType.UI, $"REC: {path[..^line.Length]} file: {line}");

            DeleteCopy(KeyOf(line));
            if (!m_recordKey.Contains(KeyOf(line)))
                DropValue(KeyOf(line));

            if (!Delete(path))
                Warn("Delete File Is Failed! filePath=" + path);
        }
    }

    private static string[] StoredLines(string name)
    {
        try
        {
            return PathOf(name, isGlobal: true) is { } path && File.Exists(path)
                ? LinesOf(File.ReadAllText(OwnFolders.Readable(path)))
                : [];
        }
        catch (Exception e) when (IsFileFault(e))
        {
            Repo.LogError($"{name} cannot be read: {e.Message}");
            return [];
        }
    }

    // A link in it is deleted itself, not what it leads to.
    private static void EmptyCache()
    {
        try
        {
            if (PathBelow(PathTool.PersistencePath_REC, NAME_LOCAL_CACHE_DATA_DIR) is { } cache && Directory.Exists(cache))
                Directory.Delete(OwnFolders.Replaceable(cache), recursive: true);
        }
        catch (Exception e) when (IsFileFault(e))
        {
            Warn($"{NAME_LOCAL_CACHE_DATA_DIR} not emptied: {e.Message}");
        }
    }
}
