using System.Text;

namespace Meridel;

// What an error report carries besides its line: loads under way and the lines before it.
public sealed partial class Repo
{
    private const string _szHead = "[Exception][X]";

    private static readonly Dictionary<string, int> _kInfos = [];
    private static string _currentInfo = "";

    /// <summary>Notes that the load of this name has come to a phase.</summary>
    public static void AddInfo(string name, int phase)
    {
        lock (_kInfos)
        {
            _currentInfo = $"{name}.{phase}";
            _kInfos[name] = phase;
        }
    }

    public static void RemoveInfo(string name)
    {
        lock (_kInfos)
            _kInfos.Remove(name);
    }

    /// <summary>Posts the text as an error report, with the first lines of the latest entries, newest first.</summary>
    public void UploadRecentLog(string logString, int recentCnt) => Upload(logString, recentCnt, isException: false);

    private void Upload(string logString, int recentCnt, bool isException)
    {
        var report = new StringBuilder(logString);
        AddLoads(report, logString.Contains("LoadGameObjectAsync"));
        for (var n = 0; n < recentCnt && n < _nRecentLogCount; n++)
        {
            if (GetRecentLog(n) is { Length: > 0 } entry)
                report.Append('\n').Append(FirstLineOf(entry));
        }

        if (report.Length > 0)
            Tracking.I.Report(report.ToString(), isException);
    }

    private static void AddLoads(StringBuilder report, bool always)
    {
        lock (_kInfos)
        {
            if (!always && _kInfos.Count == 0)
                return;

            report.Append("\n Loading: ").Append(_currentInfo);
            foreach (var (name, phase) in _kInfos)
            {
                if (!_currentInfo.Contains(name))
                    report.Append($", {name}({phase})");
            }
        }
    }

    // The same exception is reported once, whatever stack or time it comes with.
    private static string KeyOf(string message)
    {
        var line = FirstLineOf(message);
        var head = line.IndexOf(_szHead, StringComparison.Ordinal);
        return head < 0 ? line : line[(head + _szHead.Length)..];
    }

    private static string FirstLineOf(string text)
    {
        var end = text.AsSpan().IndexOfAny('\r', '\n');
        return end > 0 ? text[..end] : text;
    }
}
