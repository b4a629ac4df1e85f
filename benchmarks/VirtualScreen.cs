/*
 * Runs an Xvfb server as a child process and points this process at it through DISPLAY. Create it
 * before the first window and dispose of it after the last.
 */
using System.Diagnostics;
using Engine.Desktop.Tests;

namespace Benchmarks;

/// <summary>A display for the windows of this process. The processor draws on it.</summary>
internal sealed class VirtualScreen(int width = 1280, int height = 720) : IDisposable
{
    private readonly Process _server = Start($"{width}x{height}x24");

    public void Dispose()
    {
        _server.Kill();
        _server.WaitForExit();
    }

    private static Process Start(string size)
    {
        var server = Process.Start(new ProcessStartInfo("Xvfb", ["-displayfd", "1", "-screen", "0", size])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        // With -displayfd the server picks a free number and writes it to descriptor 1 once it is
        // ready, so this line also waits for the start.
        NativeEnvironment.Set("DISPLAY", ":" + server.StandardOutput.ReadLine());
        NativeEnvironment.Set("LIBGL_ALWAYS_SOFTWARE", "1");
        return server;
    }
}
