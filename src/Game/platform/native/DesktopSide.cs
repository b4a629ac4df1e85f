using System.Runtime.InteropServices;
using System.Text.Json.Nodes;

namespace Meridel;

/// <summary>Tells at once what the system knows of this machine. There is nothing to ask it for.</summary>
internal sealed class DesktopSide : INativeSide
{
    private const string SignSetting = "DeviceSign";

    public void Start(NativeSDKManager manager)
    {
        var sign = DeviceSign();
        manager.SetNativeSign(sign);
        manager.SetTimeZone(TimeZoneInfo.Local.Id);
        manager.GetNativeSystemInfo(new JsonObject
        {
            ["NetType"] = GetNetType(),
            ["MacAddr"] = "",
            ["ISP"] = "",
            ["Model"] = Device.Model,
            ["OSVerison"] = RuntimeInformation.OSDescription,
            ["UDID"] = sign,
            ["VersionCode"] = App.Version,
            ["CountryIso"] = "",
        }.ToJsonString());
    }

    public void Send(string request) => Refuse();

    public void SendVoice(string request) => Refuse();

    public string GetNetType() => App.Network switch
    {
        1 => "4g",
        2 => "wifi",
        _ => "",
    };

    // Requests may hold secrets, so they are not logged.
    private static void Refuse() => Repo.LogWarning(ELogType.SDK, "Request not sent: a desktop has no native side that would take it");

    // Random: two players never share one, and it tells nothing of the machine.
    private static string DeviceSign()
    {
        if (!Settings.Has(SignSetting))
        {
            Settings.Set(SignSetting, Guid.NewGuid().ToString());
            Settings.Save();
        }

        return Settings.Get(SignSetting, "");
    }
}
