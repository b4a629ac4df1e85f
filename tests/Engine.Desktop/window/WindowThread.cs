/*
 * Gives window tests a display and runs each test body on a fresh thread that the caller waits
 * for. On Linux without DISPLAY the constructor starts Xvfb, so the variable is set before any
 * Run; Dispose ends that process. The collection definition shares one instance among the test
 * classes of its collection.
 */
using System.Diagnostics;
using System.Runtime.ExceptionServices;

namespace Engine.Desktop.Tests;

/// <summary>
/// The one thread that may open windows. Without a screen it starts a virtual one of 1280 x 720.
/// </summary>
public sealed class WindowThread : IDisposable
{
    private readonly Process? _screen;

    public WindowThread()
    {
        if (OperatingSystem.IsLinux() && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY")))
            _screen = StartScreen();
    }

    public void Run(Action test)
    {
        ExceptionDispatchInfo? failure = null;
        var thread = new Thread(() =>
        {
            try
            {
                test();
            }
            catch (Exception e)
            {
                failure = ExceptionDispatchInfo.Capture(e);
            }
        });
        thread.Start();
        thread.Join();
        // Rethrown on the caller's thread with the test's own stack trace; an exception that
        // escaped the thread itself would end the process.
        failure?.Throw();
    }

    public void Dispose()
    {
        _screen?.Kill();
        _screen?.WaitForExit();
        _screen?.Dispose();
    }

    private static Process StartScreen()
    {
        var start = new ProcessStartInfo("Xvfb", ["-displayfd", "1", "-screen", "0", "1280x720x24", "-nolisten", "tcp", "-noreset"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        var screen = Process.Start(start)!;
        // With -displayfd 1, Xvfb picks a free number and prints it when it is ready, so this read
        // is also the wait for its start.
        var display = ":" + screen.StandardOutput.ReadLine();

        NativeEnvironment.Set("DISPLAY", display);
        return screen;
    }
}

[CollectionDefinition(nameof(WindowThread))]
public sealed class WindowCollection : ICollectionFixture<WindowThread>;
