/*
 * Tests how the sound device opens, runs and closes, without needing a real sound card. Each test
 * first describes its devices with UseDevices, because RaylibSound.TryOpen has to find that
 * configuration when it runs. The constructor and Dispose frame each test with a log listener, so
 * _lines holds what was logged during it.
 */
using System.Diagnostics;
using Raylib_cs;

namespace Engine.Desktop.Tests;

public sealed class SoundDeviceTests : IDisposable
{
    private readonly string _devices = Path.GetTempFileName();
    private readonly List<string> _lines = [];

    public SoundDeviceTests() => EngineLog.Written += Note;

    public void Dispose()
    {
        EngineLog.Written -= Note;
        File.Delete(_devices);
    }

    [Fact]
    public void Device_asks_for_block_after_block()
    {
        UseDevices("pcm.!default { type null }");
        using var device = RaylibSound.TryOpen();
        using var asked = new CountdownEvent(20);

        device!.Start(block =>
        {
            // Signalling an event that has already reached zero throws, and the device may go on
            // asking after the twentieth block.
            if (block.Length == 2 * 480 && !asked.IsSet)
                asked.Signal();
        });

        Assert.True(Patience.Comes(() => asked.IsSet));
        Assert.Empty(_lines);
    }

    [Fact]
    public void Sounds_pass_and_the_program_can_end_when_the_device_has_vanished()
    {
        // A pipe that nobody empties: once it is full, the device neither takes anything nor closes.
        var pipe = _devices + ".pipe";
        Process.Start("mkfifo", pipe).WaitForExit();
        // Open for reading as well as writing, so on Linux the call does not wait for another
        // program, and the pipe has a reader that never reads.
        var end = new FileStream(pipe, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite);
        UseDevices($"pcm.!default {{ type file slave.pcm {{ type null }} file \"{pipe}\" format raw }}");
        // There is no using here, because the device has to be disposed while the pipe is still
        // held open; a Dispose that waited for the pipe would hang the test.
        var device = RaylibSound.TryOpen();
        using var asked = new CountdownEvent(100);

        device!.Start(_ =>
        {
            if (!asked.IsSet)
                asked.Signal();
        });

        Assert.True(Patience.Comes(() => asked.IsSet));
        device.Dispose();

        // Other tests need the library, which lets go only now.
        end.Dispose();
        File.Delete(pipe);
        Patience.Until(() => !Raylib.IsAudioDeviceReady());
    }

    [Fact]
    public void Missing_device_is_told_in_one_line()
    {
        // An empty configuration names no default device, so there is nothing to open.
        UseDevices("");

        using var device = RaylibSound.TryOpen();

        Assert.Null(device);
        Assert.Single(_lines);
    }

    /// <summary>The sound cards of this machine, whichever it has.</summary>
    private void UseDevices(string cards)
    {
        File.WriteAllText(_devices, cards);
        // ALSA reads this file instead of its usual configuration. The variable belongs to the
        // whole process, not to one test.
        NativeEnvironment.Set("ALSA_CONFIG_PATH", _devices);
    }

    private void Note(LogKind kind, string text, string stack) => _lines.Add(text);
}
