using System.Diagnostics;

namespace Engine;

/// <summary>Stands in for a missing device: sounds pass in real time, unheard.</summary>
internal sealed class SilentOutput : ISoundOutput, IDisposable
{
    private static readonly TimeSpan BlockLength = TimeSpan.FromMilliseconds(10), MostBehind = TimeSpan.FromSeconds(1);

    private volatile Action<float[]>? _fill;

    public int Rate => 48000;

    public void Start(Action<float[]> fill)
    {
        _fill = fill;
        new Thread(() => Run(fill)) { IsBackground = true, Name = "Silent sound output" }.Start();
    }

    public void Dispose() => _fill = null;

    private void Run(Action<float[]> fill)
    {
        var block = new float[Rate / 100 * 2];
        var clock = Stopwatch.StartNew();
        var played = TimeSpan.Zero;
        while (_fill == fill)
        {
            // A machine that slept does not owe the sound of the night.
            if (clock.Elapsed - played > MostBehind)
                played = clock.Elapsed;

            for (; played <= clock.Elapsed; played += BlockLength)
                fill(block);

            Thread.Sleep(BlockLength);
        }
    }
}
