using System.Diagnostics;

namespace Game.Tests;

/// <summary>The game in a process of its own, without a window. What it logs can be waited for.</summary>
internal sealed class HostProcess : IDisposable
{
    private static string Configuration => Path.GetFileName(AppContext.BaseDirectory.TrimEnd('/'));

    internal static readonly string Program = Path.GetFullPath(
        Path.Combine(AppContext.BaseDirectory, "../../Game.Host", Configuration, "Game.Host.dll"));

    private readonly Process _process;

    /// <param name="eachFrame">Lua text.</param>
    public HostProcess(string packageFolder, string dataFolder, string eachFrame = "")
    {
        var start = new ProcessStartInfo("dotnet", [Program, packageFolder, dataFolder, eachFrame])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
        };
        _process = Process.Start(start)!;
    }

    /// <summary>Reads on until a line has this text.</summary>
    public string WaitFor(string part)
    {
        string? line = null;
        var reading = Task.Run(() => line = ReadOnTo(part));
        Patience.Until(() => reading.IsCompleted, what: $"the line \"{part}\"");
        return line ?? throw new EndOfStreamException($"The game ended without \"{part}\"");
    }

    /// <summary>As a failing machine would.</summary>
    public void Kill()
    {
        _process.Kill();
        _process.WaitForExit();
    }

    /// <summary>Asks the game to end, and waits for it.</summary>
    public void Quit()
    {
        _process.StandardInput.Close();
        var reading = _process.StandardOutput.ReadToEndAsync();
        Patience.Until(() => reading.IsCompleted && _process.HasExited, what: "the end of the game");
    }

    public void Dispose()
    {
        if (!_process.HasExited)
            Kill();

        _process.Dispose();
    }

    private string? ReadOnTo(string part)
    {
        while (_process.StandardOutput.ReadLine() is { } line)
        {
            if (line.Contains(part))
                return line;
        }

        return null;
    }
}

/// <summary>Needs tests/Host, which a build of this project alone leaves out.</summary>
internal sealed class HostFactAttribute : FactAttribute
{
    public HostFactAttribute()
    {
        if (!File.Exists(HostProcess.Program))
            Skip = "tests/Host is not built";
    }
}
