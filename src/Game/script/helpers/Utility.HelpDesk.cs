/*
 * Builds the help desk's link from the player's id and name, the device and the versions, then
 * logs and opens it. Each of these values passes through MyEscapeURL before it joins the query.
 */
using System.Globalization;

namespace Meridel;

public static partial class Utility
{
    /// <summary>Shows the help desk's page, which learns who asks and from which machine.</summary>
    /// <param name="url">Not used: the address is a setting of the deployment.</param>
    public static void OpenURL(string? url)
    {
        // The link carries the player's id and name, so an address that does not begin with https
        // is logged and nothing opens.
        if (!Deployment.HelpDesk.StartsWith("https://", StringComparison.Ordinal))
        {
            Repo.LogError($"This deployment names no secure help desk: {Deployment.HelpDesk}");
            return;
        }

        var player = Client.Instance.GlobalId;
        var category = Language.LanguageType == (int)Language.LanguageTypeCode.Korean ? "gamehelp" : "kestrava";
        var link = $"{Deployment.HelpDesk}/?n={category}"
            + "&user_app_id=" + MyEscapeURL(player.ToString(CultureInfo.InvariantCulture))
            + "&user_nickname=" + MyEscapeURL(Client.Instance.Name)
            + "&usernumber=" + MyEscapeURL(FunctionToLua.UInt10To32((uint)player))
            + "&device_info=" + MyEscapeURL(NativeSDKManager.GetSystemInfo("Model"))
            + "&game_ver=" + MyEscapeURL(PatchList.Instance.Version ?? "")
            + "&os_ver=" + MyEscapeURL(NativeSDKManager.GetSystemInfo("OSVerison"))
            + "&platform=1";
        Repo.Log("openurl url =" + link);
        App.OpenLink(link);
    }

    /// <summary>
    /// Keeps a value in one piece: a nickname "A&amp;B" becomes "A%26B" and cannot begin a new
    /// parameter.
    /// </summary>
    private static string MyEscapeURL(string text) => Uri.EscapeDataString(text);
}
