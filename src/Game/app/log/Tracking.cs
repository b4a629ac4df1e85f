using System.Collections;
using System.Globalization;

namespace Meridel;

/// <summary>
/// Sends error reports. The newest stays in the settings until it has arrived, so that it also
/// survives a restart.
/// </summary>
public sealed class Tracking
{
    public const string UploadKey = "UploadKey";

    // An assertion that fails on every step reports 30 times a second.
    private const int MaxOpenPosts = 4;
    private const int MaxWaitingExceptions = 256;

    private static string _phoneModel = "";

    // What found no free post: exceptions, which the log reports only once, and the newest of all other reports.
    private readonly Queue<string> _exceptions = new();
    private string? _heldBack;

    public static Tracking I { get; } = new();

    internal int OpenPosts { get; private set; }

    /// <summary>Posts the report that an earlier run could not send. Called once the address is known.</summary>
    public void Initialize()
    {
        if (Settings.Get(UploadKey, "") is { Length: > 0 } report)
            PostError(report);
    }

    /// <summary>Keeps the report and sends it when there is an address. May be called from any thread.</summary>
    public void PostError(string msg) => Report(msg, isException: false);

    internal void Report(string report, bool isException)
    {
        Settings.Set(UploadKey, report);
        if (MainThread.IsCurrent)
            StartPost(report, isException);
        else
            MainThread.Post(() => StartPost(report, isException));
    }

    private void StartPost(string report, bool isException)
    {
        if (PatchList.Instance.BugUrl is not { Length: > 0 } address || Game.Instance is not { } game)
            return;

        if (OpenPosts < MaxOpenPosts)
            game.Run(Post(address, report));
        else if (isException && _exceptions.Count < MaxWaitingExceptions)
            _exceptions.Enqueue(report);
        else
            _heldBack = report;
    }

    private IEnumerator Post(string address, string report)
    {
        if (_phoneModel.Length == 0)
            _phoneModel = replaceHtmlSymbol(Device.Model);

        OpenPosts++;
        try
        {
            using var request = WebRequest.PostForm(address,
                ("code", "200"),
                ("type", $"{App.PackageId} {PatchList.Instance.Version}"),
                ("phone", _phoneModel),
                ("id", Client.Instance.GlobalId.ToString(CultureInfo.InvariantCulture)),
                ("msg", replaceHtmlSymbol(report)));
            while (!request.IsDone)
                yield return null;

            // A newer report may have taken the place of this one.
            var hasArrived = request.Error is null && request.Text.Length > 0;
            if (hasArrived && Settings.Get(UploadKey, "") == report)
                Settings.Delete(UploadKey);
        }
        finally
        {
            OpenPosts--;
        }

        if (_exceptions.TryDequeue(out var exception))
        {
            StartPost(exception, isException: true);
        }
        else if (_heldBack is { } next)
        {
            _heldBack = null;
            StartPost(next, isException: false);
        }
    }

    // The service expects these characters escaped once more, inside the form's own encoding.
    internal static string replaceHtmlSymbol(string text) => text
        .Replace('<', '(').Replace('>', ')')
        .Replace("%", "%25").Replace("+", "%2B").Replace(" ", "%20").Replace("/", "%2F").Replace("?", "%3F")
        .Replace("#", "%23").Replace("&", "%26").Replace("=", "%3D");
}
