using System.Text.Json;

namespace Meridel;

/// <summary>What each deployment sets for itself, in "settings.json" of its package.</summary>
internal static class Deployment
{
    /// <summary>Address of the players' help desk; empty when there is none.</summary>
    public static string HelpDesk { get; private set; } = "";

    /// <summary>Without the keys all scripts, tables and addresses stay closed.</summary>
    public static void Read()
    {
        using var package = new BundleReader(OwnFolders.Readable(Path.Combine(App.PackageFolder, "start.bundle")));
        using var settings = JsonDocument.Parse(
            package.Read("settings.json"), new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip });
        LuaCrypto.Key = Convert.FromHexString(Text("DataKey"));
        PatchList.EncryptKey = Text("PatchListKey");
        UpdateSettings.Read(settings.RootElement);
        ServiceSettings.Read(settings.RootElement);
        XNRMessageControl.NoticeServer = Text("NoticeServer");
        HelpDesk = Text("HelpDesk");

        string Text(string key) => settings.RootElement.TryGetProperty(key, out var value) ? value.GetString() ?? "" : "";
    }
}
