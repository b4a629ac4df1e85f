using System.Diagnostics;
using System.Text.RegularExpressions;

namespace Play.Tests;

/// <summary>A program and all that it says. An error line fails the test at the next look at it.</summary>
internal sealed class LoggedProgram : IDisposable
{
    private readonly Process _process;
    private readonly StreamWriter _file;
    private readonly List<string> _lines = [];
    private readonly List<string> _errors = [];
    private int _passed; // lines that were expected, or came before one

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

    /// <summary>Waits for a line with this text after the last one that was expected.</summary>
    public string Expect(string part)
    {
        var line = "";
        Wait.For(() => (line = Next(part)) != "", $"the line \"{part}\"", Check);
        return line;
    }

    /// <summary>Fails when there was an error line, or when the program is gone.</summary>
    public void Check()
    {
        CheckErrors();
        Assert.False(_process.HasExited, "The program has ended");
    }

    /// <summary>Waits until it ends by itself.</summary>
    public void ExpectEnd()
    {
        Wait.For(() => _process.HasExited, "the end of the program", CheckErrors);
        _process.WaitForExit(); // for the rest of its output
        CheckErrors();
        Assert.Equal(0, _process.ExitCode);
    }

    public void Dispose()
    {
        if (!_process.HasExited)
            _process.Kill(entireProcessTree: true);

        _process.WaitForExit();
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

    private string Next(string part)
    {
        lock (_lines)
        {
            var index = _lines.FindIndex(_passed, line => line.Contains(part, StringComparison.Ordinal));
            if (index < 0)
                return "";

            _passed = index + 1;
            return _lines[index];
        }
    }

    private void Note(string? line)
    {
        if (string.IsNullOrEmpty(line))
            return;

        lock (_lines)
        {
            _lines.Add(line);
            _file.WriteLine(line);
            if (IsError(line))
                _errors.Add(line);
        }
    }
}
