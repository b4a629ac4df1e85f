/*
 * Builds the JSON document afresh for each call from the server's options, with addresses as seen
 * from the given one. The code in the options decides its shape: for a new version Url is a plain
 * link, otherwise it is an object with one zone, and both maintenance and a new version add a
 * message.
 */
using System.Net;
using System.Text.Json.Nodes;

namespace Meridel.Server;

/// <summary>The document that tells the game where the servers are, and whether it may go on.</summary>
internal sealed class ServerList(PracticeServer server)
{
    private const int Maintenance = 1, NewVersion = 2;

    /// <param name="address">Of this machine, as the game reaches it.</param>
    public string For(IPAddress address)
    {
        var options = server.Options;
        var web = $"http://{WebServer.HostOf(address, server.WebPort)}";
        var zone = new JsonObject { ["zIsChecking"] = false, ["zServer"] = WebServer.HostOf(address, server.LoginPort) };
        var list = new JsonObject
        {
            ["Code"] = $"{options.Code}",
            ["name"] = server.Name,
            ["Msg"] = "",
            ["Url"] = options.Code == NewVersion ? $"{web}/list" : new JsonObject { ["zones"] = new JsonArray(zone) },
            ["data"] = new JsonObject { ["versionStatus"] = options.Resources is null ? "5" : "4" },
        };
        if (options.EndsWithInput && IPAddress.IsLoopback(address))
            list["user"] = options.User; // games of others on this machine start their own

        // Goes together with versionStatus 4 above; without resources the status is 5 and this key
        // is absent.
        if (options.Resources is not null)
            list["ext"] = $"{web}/res/";

        if (options.Code == Maintenance)
            list["globalMsg"] = new JsonObject { ["maintenance"] = Pause() };
        else if (options.Code == NewVersion)
            list["globalMsg"] = new JsonObject { ["marketUpdate"] = Messages("There is a new version of the game.") };

        return list.ToJsonString();
    }

    private static JsonObject Pause()
    {
        // The pause is counted from the moment of the request, so its end moves along: asked at
        // 10:00 UTC it ends at 12:00, asked at 11:00 at 13:00.
        var now = TimeProvider.System.GetUtcNow();
        var pause = Messages("The servers are being looked after.");
        pause["utcStartTime"] = $"{now:u}";
        pause["utcEndTime"] = $"{now.AddHours(2):u}";
        return pause;
    }

    private static JsonObject Messages(string english) => new() { ["messages"] = new JsonObject { ["en"] = english } };
}
