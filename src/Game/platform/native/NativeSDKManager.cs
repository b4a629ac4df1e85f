using System.Globalization;
using System.Text.Json;

namespace Meridel;

/// <summary>
/// What only the machine's native side knows of it. That side gets its requests as JSON, and answers by calling the
/// methods of this component with one text each.
/// </summary>
public sealed class NativeSDKManager : Component
{
    private static readonly Dictionary<string, string> systemInfo = [];

    // As the native side writes them, in the order in which they are taken.
    private static readonly string[] SystemKeys = ["NetType", "MacAddr", "ISP", "Model", "OSVerison", "UDID", "VersionCode", "CountryIso"];

    private static readonly JsonSerializerOptions WithTables = new() { Converters = { new LuaTableJson() } };

    private static string deviceSignId = "53459374-03ht-1iox-ffgz-ghnym3638y33"; // until the native side sends the machine's own

    public static NativeSDKManager? Instance { get; private set; }

    /// <summary>Seconds.</summary>
    public static float LogoTime { get; private set; } = 2;

    /// <summary>Seconds that the logo stays at the start.</summary>
    public static float LogoWaitTime { get; private set; }

    /// <summary>For scripts.</summary>
    public static string timeZoneId { get; private set; } = "";

    /// <summary>For scripts; the game itself has no push messages.</summary>
    public static string deviceTokenAPNS { get; set; } = "";

    /// <param name="data">What the operation needs besides its name.</param>
    public static void SendToAndroid(string methodName, Dictionary<string, object?>? data) =>
        OutsideServices.Native.Send(Request(methodName, data));

    public static void SetSystemInfo(string key, string value) => systemInfo[key] = value;

    /// <summary>Empty when it is not known.</summary>
    public static string GetSystemInfo(string key) => systemInfo.GetValueOrDefault(key, "");

    /// <summary>Tells this installation from all others.</summary>
    public static string GetNativeSignId() => deviceSignId;

    /// <summary>Of the SIM card, empty without one.</summary>
    public static string GetIMSICountryCode() => GetSystemInfo("CountryIso");

    public static bool UseSDK() => true;

    /// <summary>Opens the game's page in the store.</summary>
    public static void ShowRequestReview(string url) => App.OpenLink(url);

    public bool IsConnectNet()
    {
        var kind = OutsideServices.Native.GetNetType();
        Repo.Log(ELogType.Init, "NativeSDKManager  ...IsConnectNet=" + kind);
        return kind is "wifi" or "2g" or "3g" or "4g";
    }

    public void GetNativeSystemInfo(string arg) => NativeAnswer.Read(arg, answer =>
    {
        foreach (var key in SystemKeys)
            SetSystemInfo(key, answer[key]);

        if (App.Platform == Platform.Android)
        {
            LogoTime = float.Parse(answer["logotime"], CultureInfo.InvariantCulture);
            LogoWaitTime = float.Parse(answer["logowaittime"], CultureInfo.InvariantCulture);
        }
    });

    public void SetNativeSign(string sign) => deviceSignId = sign;

    public void SetTimeZone(string id) => timeZoneId = id;

    public void SetDeviceToken_APNS(string deviceToken) { }

    public void OnException(string arg) => Repo.LogException(arg);

    protected override void OnCreated() => Instance = this;

    protected override void OnStarted()
    {
        if (App.Platform == Platform.Android)
            SendToAndroid("systemInfo", null);

        OutsideServices.Native.Start(this);
    }

    internal static string Request(string methodName, Dictionary<string, object?>? data) =>
        JsonSerializer.Serialize(new Dictionary<string, object?>(data ?? []) { ["methodName"] = methodName }, WithTables);
}
