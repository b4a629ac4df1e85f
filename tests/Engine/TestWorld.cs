using System.Collections.Concurrent;

namespace Engine.Tests;

/// <summary>A world without a window, in empty folders of its own. An error line that the test does not expect fails it.</summary>
public sealed class TestWorld : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("meridel-").FullName;
    private readonly ConcurrentQueue<string> _errors = new();

    /// <param name="packageFolder">With a start.bundle; none: the engine's bare minimum.</param>
    public TestWorld(string? packageFolder = null)
    {
        EngineLog.Written += Note;
        World = new World(new WorldOptions(Front, [typeof(TestWorld).Assembly], packageFolder ?? _folder, _folder, Seed: 1));
    }

    public HeadlessFront Front { get; } = new();

    public World World { get; }

    /// <summary>Texts of all errors and exceptions that ExpectError has not taken yet.</summary>
    public IReadOnlyCollection<string> Errors => _errors;

    /// <summary>Runs frames; each has one fixed step unless its length says otherwise.</summary>
    public void Frame(int count = 1, float seconds = Clock.StepLength)
    {
        for (var i = 0; i < count; i++)
            World.Frame(seconds);
    }

    /// <summary>The oldest error line must contain this text; it is taken off the list.</summary>
    public void ExpectError(string part)
    {
        Assert.True(_errors.TryDequeue(out var error), $"No error line with \"{part}\"");
        Assert.Contains(part, error);
    }

    public void Dispose()
    {
        World.Dispose();
        EngineLog.Written -= Note;
        Directory.Delete(_folder, recursive: true);
        Assert.Empty(_errors);
    }

    private void Note(LogKind kind, string text, string stack)
    {
        if (kind >= LogKind.Error)
            _errors.Enqueue($"{text}\n{stack}");
    }
}
