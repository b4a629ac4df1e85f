using System.Text;
using System.Text.Json;

namespace Meridel;

/// <summary>Where this build finds its servers. Reading it starts the question for the server list.</summary>
public sealed class PatchList
{
    private const string FileName = "PatchList.asset";

    public sealed record Address(string IP, int Port);

    public string? m_market;

    private PatchList() { }

    public static PatchList Instance { get; } = new();

    /// <summary>From the settings of the game's package; the content tool uses the same.</summary>
    internal static string EncryptKey { get; set; } = "";

    /// <summary>For scripts; nothing fills it.</summary>
    public List<Address> AddressList { get; } = [];

    public int ZoneID { get; private set; } = 31;
    public int LobbyID { get; private set; } = 31;
    public string? UrlIp { get; private set; }
    public int UrlPort { get; private set; }

    /// <summary>Where error reports go.</summary>
    public string? BugUrl { get; private set; }

    /// <summary>Of the resources that the game has, as start and update find it.</summary>
    public string? Version { get; set; }

    /// <summary>Asks scripts to read the addresses again; nothing does.</summary>
    public bool GetAddress => false;

    /// <summary>
    /// A damaged list gives way to the packaged one. When that is no good either, a start offers the player to try again.
    /// </summary>
    public void Initialize()
    {
        if (Read() || PathTool.GiveUpInstalled(FileName) && Read())
            return;

        if (!XNRMessageControl.GetServerList)
            XNRMessageControl.OfferRetry();
    }

    /// <summary>Forgets what the last list said and reads it again.</summary>
    public void Reload()
    {
        AddressList.Clear();
        ZoneID = LobbyID = -1;
        UrlPort = 9160;
        UrlIp = "";
        Initialize();
    }

    /// <exception cref="InvalidDataException">It was enciphered with another key, or is damaged.</exception>
    public string GetDecryptText(string content, string encryptKey)
    {
        if (content.Length == 0)
            return "";

        var key = new byte[16];
        Encoding.UTF8.GetEncoder().Convert(encryptKey, key, flush: true, out _, out _, out _);
        return Xxtea.Decrypt(Convert.FromBase64String(content), key) is { } text
            ? Encoding.UTF8.GetString(text)
            : throw new InvalidDataException("it does not fit its key");
    }

    /// <summary>Takes what the list says, and asks for the server list at each of its addresses.</summary>
    public bool LoadPatchListFromJson(string jsonText)
    {
        if (string.IsNullOrEmpty(jsonText))
        {
            Repo.LogError("Patch list file is invalid.");
            return false;
        }

        using var document = JsonDocument.Parse(jsonText);
        var list = document.RootElement;
        if (list.ValueKind != JsonValueKind.Object)
            throw new ArgumentException("Approval config file is invalid.");

        if (!list.TryGetProperty("AddressList", out var addresses) || addresses.ValueKind != JsonValueKind.Array)
            throw new ArgumentException("Wrong patch list file format: AddressList!");

        if (Repo.IsLog)
            Repo.Log($"addressList.Count {addresses.GetArrayLength()}");

        foreach (var address in addresses.EnumerateArray())
        {
            m_market = TextOf(list, "market");
            var (url, fallback) = (WithBuild(TextOf(address, "Url")), WithBuild(TextOf(address, "Url_1")));
            if (Repo.IsLog)
                Repo.Log(ELogType.Init, "PatchList LoginUrl:" + url);

            XNRMessageControl.SetServerUrl(fallback);
            XNRMessageControl.LoadServerList(url);
        }

        if (list.TryGetProperty("BugUrl", out _))
        {
            BugUrl = TextOf(list, "BugUrl");
            Tracking.I.Initialize();
        }

        UrlIp = TextOf(list, "UrlIP");
        UrlPort = NumberOf(list, "UrlPort");
        ZoneID = NumberOf(list, "ZoneID");
        LobbyID = NumberOf(list, "LobbyID");
        return true;
    }

    // The server decides by them what this build gets.
    private string WithBuild(string url) =>
        $"{url}&bundleid={Uri.EscapeDataString(App.PackageId)}&market={Uri.EscapeDataString(m_market!)}"
        + $"&version={Uri.EscapeDataString(Version ?? "")}";

    private bool Read()
    {
        try
        {
            using var file = OwnFolders.Request(ResourceBundleManager.GetFilePath(FileName));
            file.WaitHere();
            return LoadPatchListFromJson(GetDecryptText(file.Text, EncryptKey));
        }
        catch (Exception e)
        {
            Repo.LogError($"{FileName} not read: {e.Message}");
            return false;
        }
    }

    private static string TextOf(JsonElement parent, string key) =>
        parent.GetProperty(key).GetString() ?? throw new InvalidDataException($"\"{key}\" is null");

    private static int NumberOf(JsonElement parent, string key) => (int)parent.GetProperty(key).GetInt64();
}
