/*
 * Checks the bridge to the phone's native side: the device's sign, the answers it takes in, the
 * requests it sends out and its test for a connection. The class plays the native side itself
 * where requests or the net type matter, keeping the requests in _requests and answering with
 * _netType. Start() makes a new manager for a test, and Dispose puts the former native side back.
 */
using System.Text.Json.Nodes;

namespace Game.Tests;

public sealed class NativeSDKManagerTests : TestGame, INativeSide
{
    private readonly INativeSide _former = OutsideServices.Native;
    private readonly Node _root = new("Native");
    private readonly List<string> _requests = [];
    private string? _netType;

    public override void Dispose()
    {
        OutsideServices.Native = _former;
        _root.DestroyNow();
        base.Dispose();
    }

    [Fact]
    public void A_desktop_tells_who_it_is_and_keeps_its_sign()
    {
        var sign = Start().Sign;

        // The second manager is a new one, so an equal sign must come from what was stored.
        // Deleting "DeviceSign" below forces another.
        Assert.Equal(sign, Start().Sign);
        Assert.True(Guid.TryParse(sign, out _));
        Assert.Equal(Device.Model, NativeSDKManager.GetSystemInfo("Model"));
        Assert.Equal("", NativeSDKManager.GetSystemInfo("never set"));

        Settings.Delete("DeviceSign");
        Assert.NotEqual(sign, Start().Sign); // another installation
    }

    [Fact]
    public void An_answer_counts_up_to_its_first_fault()
    {
        var manager = Start().Manager;
        NativeSDKManager.SetSystemInfo("UDID", "old");
        NativeSDKManager.SetSystemInfo("CountryIso", "old");

        // The values are taken one after another in the manager's own order, not that of the JSON.
        // OSVerison comes before the missing UDID and becomes "9"; CountryIso comes after it and
        // stays "old". An empty MacAddr is no fault.
        manager.GetNativeSystemInfo("""
            { "NetType": "4g", "MacAddr": "", "ISP": "x", "Model": "M", "OSVerison": "9", "CountryIso": "nl" }
            """);
        ExpectError("no text \"UDID\"");
        // Text that is no JSON logs an error instead of throwing, and the values from before
        // remain.
        manager.GetNativeSystemInfo("no answer");
        ExpectError("Answer of the native side not taken");

        Assert.Equal(("9", "old", "old"), (Info("OSVerison"), Info("UDID"), NativeSDKManager.GetIMSICountryCode()));
    }

    [Fact]
    public void A_request_names_its_operation()
    {
        OutsideServices.Native = this;

        // Without arguments the request holds the operation alone; otherwise methodName follows
        // the arguments, and 5.0 is written as 5.
        NativeSDKManager.SendToAndroid("systemInfo", null);
        NativeSDKManager.SendToAndroid("vibrate", new() { ["time"] = 5.0 });

        // A table with the keys 1 to n becomes an array: friends does so once draft is nil again.
        // The gap at 2 in seats makes that one an object with the keys "1" and "3".
        LuaModules.All["share"] = """
            local friends = { draft = true, 'Ann' }
            friends.draft, friends[2] = nil, 'Bo'
            local picture = { width = 8, marks = { true, { x = 1.5 } }, seats = { 'a', nil, 'c' } }
            NativeSDKManager.SendToAndroid('share', { to = friends, picture = picture })
            """u8.ToArray();
        // Creating the script runs the module's text, which sends the request, so it can be
        // destroyed at once.
        LuaScript.Destroy(LuaScript.Create("share"));

        Assert.Equal("""{"methodName":"systemInfo"}""", _requests[0]);
        Assert.Equal("""{"time":5,"methodName":"vibrate"}""", _requests[1]);
        var share = JsonNode.Parse(_requests[2]); // a table has no order
        var wanted = """
            { "to": ["Ann", "Bo"], "methodName": "share",
              "picture": { "width": 8, "marks": [true, { "x": 1.5 }], "seats": { "1": "a", "3": "c" } } }
            """;
        Assert.True(JsonNode.DeepEquals(JsonNode.Parse(wanted), share), _requests[2]);
    }

    /// <summary>
    /// The comparison heeds case, so "WIFI" is no connection, and neither is null.
    /// </summary>
    [Theory]
    [InlineData("wifi", true)]
    [InlineData("4g", true)]
    [InlineData("5g", false)]
    [InlineData("WIFI", false)]
    [InlineData(null, false)]
    public void Only_known_nets_count_as_a_connection(string? kind, bool isConnected)
    {
        OutsideServices.Native = this;
        _netType = kind;

        Assert.Equal(isConnected, Start().Manager.IsConnectNet());
    }

    void INativeSide.Start(NativeSDKManager manager) { }
    void INativeSide.Send(string request) => _requests.Add(request);
    void INativeSide.SendVoice(string request) { }
    string? INativeSide.GetNetType() => _netType;

    private static string Info(string key) => NativeSDKManager.GetSystemInfo(key);

    /// <summary>
    /// The manager hangs under _root, which Dispose destroys. The frame lets it start before its
    /// sign is read.
    /// </summary>
    private (NativeSDKManager Manager, string Sign) Start()
    {
        var manager = new Node("Manager", _root).Add<NativeSDKManager>();
        Frame();
        return (manager, NativeSDKManager.GetNativeSignId());
    }
}
