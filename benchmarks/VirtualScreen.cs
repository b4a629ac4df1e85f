using System.Diagnostics;
using Engine.Desktop.Tests;

namespace Benchmarks;

/// <summary>A display of 1280 x 720 for the windows of this process. The processor draws on it.</summary>
internal sealed class VirtualScreen : IDisposable
{
    private readonly Process _server = Process.Start(new ProcessStartInfo("Xvfb", ["-displayfd", "1", "-screen", "0", "1280x720x24"])
    {
        RedirectStandardOutput = true,
        RedirectStandardError = true,
    })!;

    public VirtualScreen()
    {
        NativeEnvironment.Set("DISPLAY", ":" + _server.StandardOutput.ReadLine());
        NativeEnvironment.Set("LIBGL_ALWAYS_SOFTWARE", "1");
    }

    public void Dispose()
    {
        _server.Kill();
        _server.WaitForExit();
    }
}
