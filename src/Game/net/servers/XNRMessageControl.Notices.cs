/*
 * Asks the notice server whether there is news and opens its pages in a web view. InitAnnouncement
 * starts the download as a coroutine; TakeNews puts the answer into the one AnnouncementData
 * behind the properties, and tells the lobby panel's script when a notice waits.
 * ShowAnnouncementLobby opens that notice and clears the flag, while ShowAnnouncement opens the
 * full list whatever the flag says. Addresses are made in two steps: PageOf begins the query with
 * ?ssn= and Query appends the rest, so the order of the two matters.
 */
using System.Collections;
using System.Text;
using System.Text.Json;

namespace Meridel;

// The operator's notices: pages of the notice server, which also says whether there is a new one for the lobby.
public static partial class XNRMessageControl
{
    private const string Service = "1024"; // this game, as the notice server knows it

    private static readonly AnnouncementData _announcementData = new();

    /// <summary>Scheme, host and port, from the settings of the game's package; empty when there is none.</summary>
    internal static string NoticeServer { get; set; } = "";

    /// <summary>"ZZ" when it is unknown.</summary>
    public static string Country => ResourceCountryIsoCodeManager.Instance.CurrentCountryCode is { Length: > 0 } code ? code : "ZZ";

    /// <summary>
    /// Empty on other platforms. The page address carries it both as a parameter and within the
    /// hash.
    /// </summary>
    public static string DeviceId => App.Platform == Platform.Android ? Device.Id : "";

    public static bool HasNoticeServer => NoticeServer.Length > 0;

    public static int LatestStamp => _announcementData.latest_stamp;

    /// <summary>
    /// Set by the first successful answer; a later failure does not set it back.
    /// </summary>
    public static bool LoadAnnouncementDataFinish { get; private set; }

    /// <summary>A notice waits for the lobby.</summary>
    public static bool NeedShowAnnouncement
    {
        get => _announcementData.lobby;
        set => _announcementData.lobby = value;
    }

    private static string Market => PatchList.Instance.m_market ?? "";

    public static void InitAnnouncement()
    {
        Repo.Log(ELogType.Init, "InitAnnouncement");
        // Without a server, PageOf would give a bare path with no host to ask.
        if (HasNoticeServer)
            Game.Instance!.Run(DownLoadAnnouncementInfo());
    }

    public static IEnumerator DownLoadAnnouncementInfo()
    {
        var url = PageOf("/api/baseinfo")
            + Query(("market", Market), ("zone", "1"), ("country", Country), ("lang", Language.LanguageToSimpleStr));
        if (Repo.IsLog)
            Repo.Log(ELogType.Init, "DownLoadAnnouncementInfo Url=" + url);

        using var request = OwnFolders.Request(url);
        yield return request;

        if (request.Error is not null)
        {
            Repo.LogWarning("DownLoadAnnouncementInfo error : " + request.Error);
            yield break;
        }

        using var document = JsonDocument.Parse(request.Text);
        if (Repo.IsLog)
            Repo.Log(ELogType.Init, "AnnouncementInfo JsonText=" + request.Text);

        TakeNews(document.RootElement);
    }

    /// <summary>Opens the lobby's notice, once.</summary>
    public static void ShowAnnouncementLobby(Node? go, Action? errorCallback, Action? finishCallback)
    {
        if (!NeedShowAnnouncement)
            return;

        ShowAnnouncementPanel(go, PageOf("/lobbylist"), errorCallback, finishCallback);
        // Cleared only after the panel call returns, so a notice whose opening throws is still
        // waiting.
        NeedShowAnnouncement = false;
    }

    /// <summary>Opens the list of all notices.</summary>
    public static void ShowAnnouncement(Node? go, Action? errorCallback, Action? finishCallback) =>
        ShowAnnouncementPanel(go, PageOf("/list"), errorCallback, finishCallback);

    public static void ShowAnnouncementPanel(Node? go, string url, Action? errorCallback, Action? finishCallback)
    {
        var kind = App.Platform == Platform.Android ? "6" : "7";
        var player = Client.Instance.GlobalId.ToString();
        // The hash joins the same values that go out as parameters, without separators: kind 6,
        // player 42 and device abc give "1024642142abc". Whoever changes one of them or their
        // order must keep both sides in step.
        var page = url + Query(
            ("market", Market), ("zone", "1"), ("lang", Language.LanguageToSimpleStr), ("country", Country),
            ("mrl_ptype", kind), ("mrl_pusn", player), ("mrl_world", "1"), ("mrl_gusn", player), ("mrl_deviceId", DeviceId),
            ("mrl_fp", Utility.GetMd5Hash(Service + kind + player + "1" + player + DeviceId)));
        if (Repo.IsLog)
            Repo.Log("open announcement url : " + page);

        UIWebViewControl.InitCallback(go, page, errorCallback, finishCallback);
    }

    private static void TakeNews(JsonElement news)
    {
        // After a failure only the code is new: the message, stamp and lobby flag of an earlier
        // answer stay.
        _announcementData.code = (AnnouncementData.codeStatus)news.GetProperty("code").GetInt32();
        if (_announcementData.code == AnnouncementData.codeStatus.fail)
        {
            Repo.LogError($"DownLoadAnnouncementInfo fail . code:{_announcementData.code}");
            return;
        }

        var data = news.GetProperty("data");
        _announcementData.message = TextIn(news, "message");
        _announcementData.latest_stamp = data.GetProperty("latest_stamp").GetInt32();
        _announcementData.lobby = data.GetProperty("lobby").GetBoolean();
        LoadAnnouncementDataFinish = true;
        // When the panel's script cannot be had, the flag stays set and NeedShowAnnouncement still
        // reports the notice.
        if (!_announcementData.lobby || LuaScript.Acquire("Game.UI.CityPanelTop") is not { } panel)
            return;

        Repo.Log(ELogType.Init, "Show announcementLobby");
        panel.Action("ShowAnnouncementLobby", true);
    }

    private static string PageOf(string path) => $"{NoticeServer}{path}?ssn={Service}";

    /// <summary>
    /// Each pair begins with &amp; because PageOf has already written the ?: zone 1 and lang en
    /// become "&amp;zone=1&amp;lang=en". Only values are escaped, so names must be fit for an
    /// address as they are.
    /// </summary>
    private static string Query(params (string Name, string Value)[] values)
    {
        var query = new StringBuilder();
        foreach (var (name, value) in values)
            query.Append('&').Append(name).Append('=').Append(Uri.EscapeDataString(value));

        return query.ToString();
    }
}
