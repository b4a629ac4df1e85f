using System.Diagnostics;
using System.Runtime.InteropServices;
using System.Text.RegularExpressions;

namespace Play.Tests;

/// <summary>A program and all that it says. An error line fails the test at the next look at it.</summary>
internal sealed class LoggedProgram : IDisposable
{
    private readonly Process _process;
    private readonly StreamWriter _file;
    private readonly List<string> _lines = [];
    private readonly List<string> _errors = [];

    public LoggedProgram(string file, ProcessStartInfo start)
    {
        _file = new(file, append: true) { AutoFlush = true };
        start.RedirectStandardInput = start.RedirectStandardOutput = start.RedirectStandardError = true;
        _process = new Process { StartInfo = start };
        _process.OutputDataReceived += (_, said) => Note(said.Data);
        _process.ErrorDataReceived += (_, said) => Note(said.Data);
        _process.Start();
        _process.BeginOutputReadLine();
        _process.BeginErrorReadLine();
    }

    /// <summary>Waits for a line that begins so.</summary>
    /// <param name="meanwhile">Done again and again until it comes.</param>
    public string Expect(string start, Action? meanwhile = null)
    {
        string? line = null;
        Wait.For(() => (line = Find(start)) != null, $"the line \"{start}\"", (Action)Check + meanwhile);
        return line!;
    }

    /// <summary>Fails when there was an error line, or when the program is gone.</summary>
    public void Check()
    {
        CheckErrors();
        Assert.False(_process.HasExited, "The program has ended");
    }

    /// <summary>Waits until it ends by itself.</summary>
    public void ExpectEnd(int code = 0)
    {
        Wait.For(() => _process.HasExited, "the end of the program", CheckErrors);
        _process.WaitForExit(); // for the rest of its output
        CheckErrors();
        Assert.Equal(code, _process.ExitCode);
    }

    /// <summary>It stands still until the answer is disposed.</summary>
    public IDisposable Halt() => new Halted(_process.Id);

    public void Kill()
    {
        if (!_process.HasExited)
            _process.Kill(entireProcessTree: true);

        _process.WaitForExit();
    }

    public void Dispose()
    {
        Kill();
        _process.Dispose();
        _file.Dispose();
    }

    // The game's own lines, those of the server, and what the runtime says at a crash.
    private static bool IsError(string line) =>
        Regex.IsMatch(line, "^(Error|Exception|Assertion|Unhandled exception)|: (dropped|failed)");

    private void CheckErrors()
    {
        lock (_lines)
            Assert.Empty(_errors);
    }

    private string? Find(string start)
    {
        lock (_lines)
            return _lines.FindLast(line => line.StartsWith(start, StringComparison.Ordinal));
    }

    private void Note(string? line)
    {
        if (string.IsNullOrEmpty(line))
            return;

        lock (_lines)
        {
            _lines.Add(line);
            if (!line.StartsWith("answer ", StringComparison.Ordinal))
                _file.WriteLine(line);

            if (IsError(line))
                _errors.Add(line);
        }
    }

    private sealed class Halted : IDisposable
    {
        private const int GoOn = 18, Stop = 19; // signals

        private readonly int _process;

        public Halted(int process) => Assert.Equal(0, kill(_process = process, Stop));

        public void Dispose() => Assert.Equal(0, kill(_process, GoOn));

        [DllImport("libc")]
        private static extern int kill(int process, int signal);
    }
}
