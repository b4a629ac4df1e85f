/*
 * Starts the game as a separate process on a package of version 1.0.0, while a local server offers
 * 1.0.1, and kills it when a chosen text turns up in its output. What counts is the live folder
 * after the next start. The constructor writes the package and fills the server; StartAndKill does
 * one run, and the data folder passed to it carries the state from one run to the next.
 */
using System.Text;
using System.Text.Json;

namespace Game.Tests;

/// <summary>Updates a game in a process of its own, which gets killed on the way.</summary>
public sealed class KilledUpdateTests : IDisposable
{
    private const string ListKey = "a key of more than sixteen bytes";

    private const string AfterUpdate = "The update is over";

    /// <summary>
    /// Texts the game logs during an update, in which WaitFor looks for the moment to kill. Each
    /// also names the data folder of its run.
    /// </summary>
    private static readonly string[] Moments =
    [
        "Begin extract file.",
        "Have files need to download!",
        "Begin to decompress download files...",
        "Copy and decompress file ok.", // and now they are checked
        "SaveDownloadUpdateInfoFile",
    ];

    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly FileServer _server = new();
    private readonly ResourceSet _new;

    public KilledUpdateTests()
    {
        // The server drops "/res/Any/" and the query, so this address asks for the file "servers".
        var servers = $"{_server.Address}/Any/servers?game=1";
        var list = Encoding.UTF8.GetBytes($$"""
            {"AddressList":[{"Url":"{{servers}}","Url_1":"{{servers}}"}],
             "market":"m","UrlIP":"","UrlPort":1,"ZoneID":1,"LobbyID":1}
            """);
        // The settings in the package hold the whole key, but the list is encrypted with its first
        // 16 characters. It becomes the content of PatchList.asset, which tells the game where to
        // ask for servers.
        var patchList = Convert.ToBase64String(Xxtea.Encrypt(list, Encoding.UTF8.GetBytes(ListKey[..16])));

        WritePackage(new ResourceSet("1.0.0", patchList));
        _new = new ResourceSet("1.0.1", patchList);
        _new.Publish(_server);
        // Has to follow Publish, which clears the server's files. The "ext" value is the address
        // from which the update itself is fetched.
        _server.Files["servers"] = Encoding.UTF8.GetBytes($$"""
            { "Code": "0", "Msg": "", "Url": { "zones": [ { "zIsChecking": false, "zServer": "127.0.0.1:1" } ] },
              "data": { "versionStatus": "4" }, "ext": "{{_server.Address}}" }
            """);
    }

    private string Package => Path.Combine(_folder, "package");

    public void Dispose()
    {
        _server.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [HostFact]
    public void A_game_that_is_killed_on_the_way_completes_its_update_at_the_next_start()
    {
        foreach (var moment in Moments)
        {
            // A folder of its own for each moment makes each round begin with a fresh
            // installation.
            var data = Path.Combine(_folder, moment);
            StartAndKill(data, moment);
            // The same data folder again: this start finds the half-done update and has to finish
            // it.
            StartAndKill(data, AfterUpdate);

            Assert.True(_new.IsInstalled(Path.Combine(data, "live")), moment);
        }
    }

    [HostFact]
    public void After_an_update_a_newer_package_takes_over()
    {
        var data = Path.Combine(_folder, "data");
        StartAndKill(data, AfterUpdate);
        Assert.True(_new.IsInstalled(Path.Combine(data, "live")));

        // Takes over the encrypted server list of the old set; by default the record would be the
        // bare version, and the game could not find the server.
        var newer = new ResourceSet("1.1.0", Encoding.UTF8.GetString(_new.Files[ResourceSet.Record]));
        WritePackage(newer);
        // Forgets the requests of the first run, which did fetch update.assets.
        _server.Requests.Clear();
        StartAndKill(data, AfterUpdate);

        // The live folder held 1.0.1 from the first run, so equal bytes prove that the package's
        // 1.1.0 replaced it.
        Assert.All(newer.Files, file => Assert.Equal(file.Value, File.ReadAllBytes(Path.Combine(data, "live", file.Key))));
        Assert.DoesNotContain("update.assets", _server.Requests); // the server's 1.0.1 is no update for it
    }

    [HostFact]
    public void While_no_server_answers_the_start_says_that_it_is_connecting()
    {
        // The connection is accepted but never answered, so the game stays in its waiting state.
        _server.Faults["servers"] = Fault.Silence;

        // This package has neither texts nor a screen.
        using var game = new HostProcess(Package, Path.Combine(_folder, "data"), """
            ScriptOverrides.Set('LanguageInternal.String', function(id) return 'text ' .. id end)
            ScriptOverrides.Set('ResourceExtractManager.SetProgressTip', function(_, tip, hasPercent)
              Repo.LogError(tip .. ' ' .. tostring(hasPercent))
            end)
            ScriptOverrides.Set('XNRMessageControl.OfferRetry', App.Quit)
            """);

        // The "false" is hasPercent: the tip is shown without a percentage.
        Assert.Contains("text 10016 false", game.WaitFor("text 10016"));
    }

    /// <summary>
    /// Runs the game on the data folder until the text appears in its output, then kills it. The
    /// script replaces the loading that follows an update with a log line, which makes the end of
    /// the update visible as AfterUpdate.
    /// </summary>
    private void StartAndKill(string data, string when)
    {
        // There is no update screen that would say so, and nothing to load: the game would give the installation up again.
        using var game = new HostProcess(Package, data, $$"""
            ResourceUpdateManager.Instance.IsResourcesPrepared = true
            ScriptOverrides.Set('ResourceLoadManager.Load', function() Repo.LogError('{{AfterUpdate}}') end)
            """);
        game.WaitFor(when);
        game.Kill();
    }

    private void WritePackage(ResourceSet resources)
    {
        // Install writes a version file of one line, which the next step replaces by the packaged
        // form of two; the order matters.
        resources.Install(Package);
        Write("version.assets", resources.Version.TrimEnd() + "\r\nPackage\r\n");
        // Names what the game copies out of the package. The version and the list are added by
        // hand because Files does not contain them.
        Write("extract.assets", string.Join("\r\n", ["version.assets", "update.assets", .. resources.Files.Keys]));

        var start = new BundleWriter();
        start.Add("project.json", "{}"u8.ToArray());
        // The public half of the key with which ResourceSet signs, so that the game accepts the
        // server's list.
        var settings = new { DataKey = new string('0', 32), PatchListKey = ListKey, SigningKey = ResourceSet.PublicKey };
        start.Add("settings.json", JsonSerializer.SerializeToUtf8Bytes(settings));
        start.Write(Path.Combine(Package, "start.bundle"));

        void Write(string name, string text) => File.WriteAllText(Path.Combine(Package, name), text);
    }
}
