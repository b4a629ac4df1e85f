using System.Collections.Concurrent;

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

    protected static HeadlessFront Front { get; private set; } = null!;

    /// <summary>Runs frames; each has one fixed step unless its length says otherwise.</summary>
    protected static void Frame(int count = 1, float seconds = Clock.StepLength)
    {
        for (var i = 0; i < count; i++)
            _world.Frame(seconds);
    }

    /// <summary>The oldest error line must contain this text; it is taken off the list.</summary>
    protected static void ExpectError(string part)
    {
        Assert.True(Errors.TryDequeue(out var error), $"No error line with \"{part}\"");
        Assert.Contains(part, error);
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
        private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;

        public RunningGame()
        {
            EngineLog.Written += Note;
            Front = new HeadlessFront();
            _world = new World(new WorldOptions(Front, [typeof(Meridel.Game).Assembly], _folder, _folder, Seed: 1));
            new Node("Game").Add<Meridel.Game>();
            Frame();
        }

        public void Dispose()
        {
            _world.Dispose();
            EngineLog.Written -= Note;
            Directory.Delete(_folder, recursive: true);
        }
    }
}
