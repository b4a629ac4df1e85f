namespace Duel;

/// <summary>A game with its player, its machine and its way to the server.</summary>
internal sealed class Contender(float fps, float lag)
{
    private const double LongestCounted = 0.05; // seconds of one frame: a machine that is busy does not wait

    private Random _random = new(0);
    private double _lastFrame, _stood;
    private int _lastStep;

    public LoadedGame Game { get; set; } = new();

    public float Fps => fps;

    public double NextFrame { get; set; }

    /// <summary>Seconds in which the fight stood though the game had frames and a connection.</summary>
    public double LongestStand { get; private set; }

    public void Begin(double now, int seed, float jitter)
    {
        _random = new Random(seed);
        _lastFrame = now;
        _stood = LongestStand = 0;
        NextFrame = now + _random.NextDouble() / fps;
        Game.SetLag(lag, jitter, _random.Next());
    }

    public void Frame(double now)
    {
        Game.Play(_random);
        Game.Frame((float)(now - _lastFrame));
        var (isFighting, isConnected, step) = Game.Place();
        _stood = isFighting && isConnected && step == _lastStep ? _stood + Math.Min(now - _lastFrame, LongestCounted) : 0;
        LongestStand = Math.Max(LongestStand, _stood);
        _lastStep = step;
        _lastFrame = now;
        NextFrame = now + 1 / fps;
    }
}
