/*
 * Turns the server's answer into what the start does next. LoadServerListFromURL sets StateCode
 * first and then calls TakeState, which picks its texts by that code and fills ServerList.
 * CheckInternal reads both: it lets the start go on, or shows a dialog whose button quits or opens
 * the store.
 */
using System.Globalization;
using System.Text.Json;

namespace Meridel;

// What the server's answer means for this build.
public static partial class XNRMessageControl
{
    public enum VersionStatus { KeepAlive = 4, Review = 5 }

    public static ServerListData ServerList = new();

    public static GameState StateCode { get; set; }

    /// <summary>The start may go on.</summary>
    public static bool FinishCheckInternal { get; set; }

    /// <summary>It goes on with an update of the resources.</summary>
    public static bool NeedUpdata { get; private set; }

    /// <summary>Acts on the answer. Maintenance and a build that is too old end the start with a dialog.</summary>
    public static void CheckInternal()
    {
        // A code outside the enum matches no case, so the start goes on with NeedUpdata unchanged.
        switch (StateCode)
        {
            // LoadServerListFromURL has already shown the dialog for this.
            case GameState.Error:
                return;
            case GameState.Maintain:
                ShowState(App.Quit);
                return;
            case GameState.StoreUpdata:
                ShowState(OpenStore);
                return;
            case GameState.Success:
                // Both are needed: status 4 with an "ext" gives true, status 5 gives false even
                // with one.
                NeedUpdata = ServerList.VersionStatus == VersionStatus.KeepAlive && ServerList.NeedHotUpdata;
                break;
        }

        FinishCheckInternal = true;
    }

    // The question stays: without the new version there is nothing else to do.
    private static void OpenStore()
    {
        App.OpenLink(ServerList.AppVerPath ?? "");
        ShowState(OpenStore);
    }

    private static void ShowState(Action whenPressed)
    {
        var costsMoney = App.Network == 1;
        ShowNotice(ServerList.Message + (costsMoney ? "\n" + LanguageInternal.String(BuiltInText.NoWifi) : ""), whenPressed);
    }

    private static void ShowNotice(string message, Action whenPressed) =>
        ResourceUpdateDialogBox.ShowDialogBoxOK(
            message, LanguageInternal.String(BuiltInText.Ok), LanguageInternal.String(BuiltInText.NoticeTitle), whenPressed);

    private static void TakeState(JsonElement list)
    {
        // Must come before the texts below, since InLanguage falls back on it.
        ServerList.Message = TextIn(list, "Msg");
        // Without "data" the earlier status stays, at first 0, which is not KeepAlive and so asks
        // for no update.
        if (list.TryGetProperty("data", out var data))
            ServerList.VersionStatus = (VersionStatus)NumberIn(data, "versionStatus");

        // The key's presence alone decides; a null under it makes TextIn throw.
        ServerList.NeedHotUpdata = list.TryGetProperty("ext", out _);
        if (ServerList.NeedHotUpdata)
            ServerList.SrcVerPath = TextIn(list, "ext");

        if (!list.TryGetProperty("globalMsg", out var texts))
            return;

        if (StateCode == GameState.StoreUpdata && texts.TryGetProperty("marketUpdate", out var update))
            ServerList.Message = InLanguage(update);
        else if (StateCode == GameState.Maintain && texts.TryGetProperty("maintenance", out var pause))
            ServerList.Message = $"{InLanguage(pause)}({LocalTime(pause, "utcStartTime")}~{LocalTime(pause, "utcEndTime")})";
    }

    // The general message when there is none in the player's language.
    private static string? InLanguage(JsonElement texts) =>
        texts.GetProperty("messages").TryGetProperty(Language.LanguageToSimpleStr.ToLowerInvariant(), out var text)
            ? text.GetString()
            : ServerList.Message;

    /// <summary>
    /// A time without an offset is read as UTC and moved by this machine's present offset: "02:00"
    /// at UTC+8 shows as "10:00". The day is dropped.
    /// </summary>
    private static string LocalTime(JsonElement parent, string key)
    {
        var utc = DateTimeOffset.Parse(TextIn(parent, key), CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal);
        return utc.ToOffset(TimeProvider.System.GetLocalNow().Offset).ToString("HH:mm", CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// A missing key throws, too, as does a value that is not a string.
    /// </summary>
    private static string TextIn(JsonElement parent, string key) =>
        parent.GetProperty(key).GetString() ?? throw new InvalidDataException($"\"{key}\" is null");

    /// <summary>
    /// The server writes its numbers as strings: "4" is read, a bare 4 throws in TextIn.
    /// </summary>
    private static int NumberIn(JsonElement parent, string key) => int.Parse(TextIn(parent, key), CultureInfo.InvariantCulture);
}
