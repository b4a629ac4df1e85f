using System.Collections.Concurrent;
using System.Text;
using Lua;

namespace Game.Tests;

/// <summary>
/// A test of the running game, which starts once in a process: each test leaves it as it was. An error line that the
/// test does not expect fails it.
/// </summary>
[Collection(nameof(RunningGame))]
public abstract class TestGame : IDisposable
{
    private static readonly ConcurrentQueue<string> Errors = new();
    private static World _world = null!;

    /// <summary>A log shows its first errors only, so each test has a new one.</summary>
    protected TestGame()
    {
        var game = Meridel.Game.Instance!.Node;
        game.Get<DebugManager>()!.DestroyNow();
        game.Add<DebugManager>();
    }

    protected static HeadlessFront Front { get; private set; } = null!;

    /// <summary>True while there is an error line that was not expected yet.</summary>
    protected static bool HasError => !Errors.IsEmpty;

    /// <summary>Runs frames; each has one fixed step unless its length says otherwise.</summary>
    protected static void Frame(int count = 1, float seconds = Clock.StepLength)
    {
        for (var i = 0; i < count; i++)
            _world.Frame(seconds);
    }

    /// <summary>Runs frames until it is so; fails when that takes too long.</summary>
    protected static void FramesUntil(Func<bool> isSo) => Patience.Until(isSo, () => Frame(), mostSteps: 10_000);

    /// <summary>The oldest error line must contain this text; it is taken off the list.</summary>
    protected static void ExpectError(string part)
    {
        // While another thread is at the log, that one writes this line, too.
        string? error = null;
        Patience.Until(() => Errors.TryDequeue(out error), what: $"an error line with \"{part}\"");
        Assert.Contains(part, error);
    }

    /// <summary>A room that has neither stage nor players, for this package has no tables. The test destroys it.</summary>
    protected static Room CreateEmptyRoom()
    {
        Room.Create(new RoomCreateData());
        ExpectError("has no table row");
        return Room.Current!;
    }

    /// <summary>Notes the calls that this module gets, as "Function" or "Function True".</summary>
    protected static List<string> Hear(string module, params string[] functions)
    {
        var calls = new List<string>();
        foreach (var function in functions)
        {
            LuaScript.Acquire(module)!.module![function] = new LuaFunction(function, (context, _) =>
            {
                calls.Add(string.Join(' ', [function, .. context.Arguments.ToArray().Select(argument => argument.ToString())]));
                return new(context.Return());
            });
        }

        return calls;
    }

    public virtual void Dispose()
    {
        var unexpected = Errors.ToArray();
        Errors.Clear();
        Assert.Empty(unexpected);
    }

    private static void Note(LogKind kind, string text, string stack)
    {
        if (kind >= LogKind.Error)
            Errors.Enqueue($"{text}\n{stack}");
    }

    [CollectionDefinition(nameof(RunningGame))]
    public sealed class RunningGame : ICollectionFixture<RunningGame>, IDisposable
    {
        private static readonly string[] Modules =
        [
            "Repo", "Main", "Game", "Game.Client.ApplicationState", "Game.UI.NetWorkBroken", "Game.UI.Data.OpenPanelData",
            "Game.UI.CitySceneUIPrefabLoad", "Game.Network", "Game.UI.Data.NetworkWaitData", "Game.Network.Protocol.ClientToLobby",
        ];

        private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;

        public RunningGame()
        {
            WriteBundle("AssetBundle/AssetBundle", ("assetbundlemanifest.json", """{ "type": "BundleManifest", "bundles": [] }"""));
            foreach (var module in Modules)
                LuaModules.All[module.ToLowerInvariant()] = [];

            EngineLog.Written += Note;
            Front = new HeadlessFront();
            _world = new World(new WorldOptions(Front, [typeof(Meridel.Game).Assembly], _folder, _folder, Seed: 1));
            var game = new Node("Game").Add<Meridel.Game>();
            Frame();

            // The scripts first: the rest of the start asks them.
            var scripts = game.Run(LuaScript.Init());
            FramesUntil(() => scripts.IsDone);

            GlobalManager.OnResourceExtractComplete();
            GlobalManager.OnResourceLoadComplete();
            Frame(10);
            Errors.Clear(); // the game misses all that this package lacks
        }

        public void Dispose()
        {
            _world.Dispose();
            LuaModules.All.Clear();
            EngineLog.Written -= Note;
            Directory.Delete(_folder, recursive: true);
        }

        private void WriteBundle(string name, params (string Name, string Text)[] assets)
        {
            var writer = new BundleWriter();
            foreach (var (asset, text) in assets)
                writer.Add(asset, Encoding.UTF8.GetBytes(text));

            var file = Path.Combine(_folder, name);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            writer.Write(file);
        }
    }
}
