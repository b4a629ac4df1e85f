using System.Collections;
using System.Globalization;
using System.Text.Json;

namespace Meridel;

/// <summary>
/// Asks where the servers are, and whether this build may go on, has to be replaced or must wait. Its other half shows
/// the operator's notices.
/// </summary>
public static partial class XNRMessageControl
{
    public enum GameState { Success = 0, Maintain = 1, StoreUpdata = 2, Error = -2 }

    private const float _countDownTime = 15; // seconds for one attempt

    private static string _url_1 = "", _asked = "";
    private static bool _usesFallback;
    private static bool _asksToRetry;
    private static int _questions; // under way

    /// <summary>An answer was taken, and the start goes on.</summary>
    public static bool GetServerList { get; private set; }

    /// <summary>A server list may still come.</summary>
    public static bool IsAsking => _questions > 0;

    /// <summary>Sets the address to ask when the first one does not help.</summary>
    public static void SetServerUrl(string url_1) => _url_1 = url_1;

    /// <summary>Begins an attempt. An answer that comes after its time still counts.</summary>
    public static void LoadServerList(string url)
    {
        _asked = url;
        Game.Instance!.Run(CountDown());
        Game.Instance!.Run(LoadServerListFromURL(url));
    }

    public static IEnumerator CountDown()
    {
        var start = Clock.RealNow;
        while (!GetServerList && Clock.RealNow - start < _countDownTime)
            yield return null;

        if (GetServerList || StateCode == GameState.Error)
            yield break;

        if (_usesFallback)
        {
            OfferRetry();
            yield break;
        }

        _usesFallback = true;
        LoadServerList(_url_1);
    }

    public static IEnumerator LoadServerListFromURL(string url)
    {
        if (Repo.IsInit)
            Repo.Log("LoadServerListFromURL: " + url);

        var answer = "";
        yield return Counted(Ask(url, text => answer = text));
        if (answer.Length == 0)
        {
            Repo.LogWarning("ServerList empty, please check networking or server maintenance...");
            yield break;
        }

        if (Repo.IsInit)
            Repo.Log("ServerList json:" + answer);

        using var document = JsonDocument.Parse(answer);
        var list = document.RootElement;
        if (ServerStarter.IsOfAnotherUser(url, list))
        {
            yield return LoadServerListFromURL(ServerStarter.NextTo(url));
            yield break;
        }

        StateCode = (GameState)NumberIn(list, "Code");
        if (StateCode == GameState.Error)
        {
            ShowNotice(LanguageInternal.String(BuiltInText.CannotStart), App.Quit);
            yield break;
        }

        if (StateCode == GameState.StoreUpdata)
        {
            ServerList.AppVerPath = TextIn(list, "Url");
        }
        else if (StateCode != GameState.Maintain)
        {
            if (!ChooseLogin(list))
                yield break;

            var login = new HostLookup(ServerList.LoginIp!);
            yield return login;

            NetworkManager.Instance.LearnAddress(login);
        }

        TakeState(list);
        GetServerList = true;
        if (_asksToRetry)
            ResourceUpdateDialogBox.Hide(); // the answer came late

        _asksToRetry = false;
    }

    /// <summary>Without a server list there is no game: the player tries again or quits.</summary>
    internal static void OfferRetry()
    {
        _asksToRetry = true;

        var question = LanguageInternal.String(BuiltInText.AskRetry);
        if (Uri.TryCreate(_asked, UriKind.Absolute, out var url) && url.Authority.Length > 0)
            question += "\n" + url.Authority; // who has typed a friend's address sees a slip in it

        ResourceUpdateDialogBox.ShowDialogBoxYesNo(
            question, LanguageInternal.String(BuiltInText.Quit),
            LanguageInternal.String(BuiltInText.Reconnect), "PROMPT", App.Quit, Retry);

        static void Retry()
        {
            _asksToRetry = _usesFallback = false;
            PatchList.Instance.Initialize();
        }
    }

    private static IEnumerator Counted(IEnumerator question)
    {
        _questions++;
        try
        {
            yield return question;
        }
        finally
        {
            _questions--;
        }
    }

    // Empty when there is no answer. The practice server may have to be started first.
    private static IEnumerator Ask(string url, Action<string> take)
    {
        string? error;
        using (var request = OwnFolders.Request(url))
        {
            yield return request;

            take(request.Text);
            error = request.Error;
        }

        if (error is null)
            yield break;

        var start = ServerStarter.StartFor(url);
        while (!start.IsCompleted)
            yield return null;

        // None can be started while the player's own server is still at the next port, where it has made room for another
        // user's.
        string[] places = start.GetAwaiter().GetResult() ? [url, ServerStarter.NextTo(url)] : [];
        foreach (var place in places)
        {
            using var request = OwnFolders.Request(place);
            yield return request;

            if (request.Error is null)
            {
                take(request.Text);
                yield break;
            }
        }

        Repo.LogError($"No server list: {error}"); // which names the address
    }

    // False when no login server is open.
    private static bool ChooseLogin(JsonElement list)
    {
        if (!list.TryGetProperty("Url", out var url) || !url.TryGetProperty("zones", out var zones))
        {
            if (_usesFallback)
            {
                Repo.LogError("LoginUrl is null");
                return false;
            }

            _usesFallback = true;
            Game.Instance!.Run(LoadServerListFromURL(_url_1));
            Repo.Log("Reset LoginUrl_1");
            return false;
        }

        var open = new List<string>();
        foreach (var zone in zones.EnumerateArray())
        {
            if (!zone.GetProperty("zIsChecking").GetBoolean())
                open.Add(TextIn(zone, "zServer"));
        }

        if (open.Count == 0)
        {
            if (Repo.IsLog)
                Repo.Log("UrlList is null");

            return false;
        }

        var server = open[Chance.IndexForShow(open.Count)]; // a battle may be on
        if (Repo.IsInit)
            Repo.Log("Login Url =" + server);

        var port = server.LastIndexOf(':');
        ServerList.LoginPort = int.Parse(server.AsSpan(port + 1), CultureInfo.InvariantCulture);
        ServerList.LoginIp = server[..port];
        ServerList.Name = list.TryGetProperty("name", out var name) && IsName(name.ToString()) ? name.ToString() : "";
        return true;
    }

    // Players' folders lie below it.
    private static bool IsName(string name) =>
        name.Length is >= 16 and <= 64 && !name.AsSpan().ContainsAnyExcept("0123456789abcdef");
}
