namespace Meridel;

// One log file per run: "rtLog.txt" when the log itself writes first, a dated one when a script does.
public sealed partial class Repo
{
    private readonly Lock _fileLock = new();
    private string _fileLogPath = ""; // kept when opening failed, so that it is tried only once
    private StreamWriter? _fileLogSw;

    /// <summary>Writes one line to the log file, whatever the switches say.</summary>
    public void WriteLog(string logString)
    {
        lock (_fileLock)
        {
            if (_fileLogPath.Length == 0)
                OpenDatedFile();

            _fileLogSw?.WriteLine(logString);
        }
    }

    private void WriteEntry(string entry)
    {
        lock (_fileLock)
        {
            if (_fileLogPath.Length == 0)
                OpenFile(Path.Combine(PathTool.PersistencePath_Repo, "rtLog.txt"));

            _fileLogSw?.WriteLine(entry);
        }
    }

    private void OpenDatedFile()
    {
        var time = TimeProvider.System.GetLocalNow().ToString("MM-dd-HH-mm");
        try
        {
            OpenFile(Path.Combine(App.PersistentFolder, $"rtLog_{time}.txt"));
            if (GameVersion.Length > 0)
                _fileLogSw!.WriteLine($"{GameVersion}  {time}");
        }
        catch (Exception e)
        {
            EngineLog.Write(LogKind.Error, e.ToString());
        }
    }

    private void OpenFile(string path)
    {
        _fileLogPath = path;
        path = OwnFolders.Writable(path);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        _fileLogSw = new StreamWriter(path, append: false) { AutoFlush = true };
    }
}
