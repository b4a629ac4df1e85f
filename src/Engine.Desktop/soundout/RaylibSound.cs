using System.Diagnostics;
using System.Globalization;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>The sound device. A thread of its own asks the mixer for blocks and keeps the device's two buffers filled.</summary>
internal sealed class RaylibSound : ISoundOutput, IDisposable
{
    private const int UsedRate = 48000;
    private const int Block = 480;             // 10 ms of one side
    private const int UsualPeriod = 3 * Block; // when the device does not tell its own

    /// <summary>A device that lets more time pass has vanished: its sound system has ended, or it was taken out.</summary>
    private static readonly TimeSpan MostPatience = TimeSpan.FromSeconds(0.5);

    private readonly AudioStream _stream;
    private readonly float[] _buffer;
    private readonly Thread _feeder;
    private volatile Action<float[]>? _fill;
    private volatile bool _stopped;

    private RaylibSound(int period)
    {
        // The device takes a whole buffer at a time. One that is shorter than its period would leave gaps.
        var blocks = (period + Block - 1) / Block;
        Raylib.SetAudioStreamBufferSizeDefault(blocks * Block);
        _buffer = new float[blocks * Block * 2];
        _stream = Raylib.LoadAudioStream(UsedRate, 32, 2);
        _feeder = new Thread(Feed) { IsBackground = true, Name = "Sound feeder", Priority = ThreadPriority.Highest };
    }

    public int Rate => UsedRate;

    /// <summary>Null without a device: one line in the log, and the game goes on unheard.</summary>
    public static RaylibSound? TryOpen()
    {
        RaylibLog.Start();
        AlsaMessages.Silence();
        RaylibLog.Collect(remarks: true);
        Raylib.InitAudioDevice();
        var messages = RaylibLog.Collected();
        if (Raylib.IsAudioDeviceReady() && !IsStandIn(messages))
            return new RaylibSound(PeriodOf(messages));

        EngineLog.Write(LogKind.Warning, "There is no sound device, the game goes on without sound");
        if (Raylib.IsAudioDeviceReady())
            Raylib.CloseAudioDevice();

        return null;
    }

    public void Start(Action<float[]> fill)
    {
        _fill = fill;
        if (_feeder.IsAlive)
            return;

        Raylib.PlayAudioStream(_stream);
        _feeder.Start();
    }

    public void Dispose()
    {
        _stopped = true;
        if (_feeder.IsAlive)
            _feeder.Join();

        Raylib.UnloadAudioStream(_stream);

        // For a device that has vanished the library waits for ever.
        var closing = new Thread(Raylib.CloseAudioDevice) { IsBackground = true, Name = "Sound closer" };
        closing.Start();
        closing.Join(MostPatience);
    }

    private unsafe void Feed()
    {
        var block = new float[Block * 2];
        var sinceTaken = Stopwatch.StartNew();
        while (!_stopped)
        {
            if (!Raylib.IsAudioStreamProcessed(_stream))
            {
                // The game waits for the ends of its sounds, so they pass unheard.
                var hasVanished = sinceTaken.Elapsed > MostPatience;
                if (hasVanished)
                    _fill!(block);

                Thread.Sleep(hasVanished ? 10 : 2);
                continue;
            }

            sinceTaken.Restart();
            for (var at = 0; at < _buffer.Length; at += block.Length)
            {
                _fill!(block);
                block.CopyTo(_buffer, at);
            }

            fixed (float* samples = _buffer)
                Raylib.UpdateAudioStream(_stream, samples, _buffer.Length / 2);
        }
    }

    /// <summary>Where no sound system is installed, the library opens a device that does not exist.</summary>
    private static bool IsStandIn(List<string> messages)
    {
        foreach (var message in messages)
        {
            if (message.EndsWith("| Null", StringComparison.Ordinal))
                return true;
        }

        return false;
    }

    /// <summary>How many samples of one side the device takes at a time, or some more.</summary>
    private static int PeriodOf(List<string> messages)
    {
        const string Key = "Periods size:";
        foreach (var message in messages)
        {
            // The number is the sum of the device's periods, and it has two at least.
            var at = message.IndexOf(Key, StringComparison.Ordinal);
            if (at >= 0 && int.TryParse(message.AsSpan(at + Key.Length), CultureInfo.InvariantCulture, out var sum) && sum > 0)
                return sum / 2;
        }

        return UsualPeriod;
    }
}
