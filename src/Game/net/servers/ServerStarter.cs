using System.Diagnostics;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Meridel;

/// <summary>
/// The server that comes with the game and stands in for all others. It runs in a process of its own, so that a second
/// game on this machine can use it, and ends by itself soon after the last game. Each user of the machine has his own,
/// with his accounts: when another one is playing, too, his stands at the next port.
/// </summary>
[NoOverrides] // a script would name the program
internal static class ServerStarter
{
    private static readonly Lock Gate = new();
    private static Task<bool>? _start; // the last one

    /// <summary>As long as its standard input is open, the server stays.</summary>
    internal static Process? Process { get; private set; }

    private static string Program =>
        Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Server.exe" : "Server");

    // The server runs on the game's own runtime, three folders above the libraries. One that brings its runtime along
    // does not look there.
    private static string Runtime => Path.GetFullPath(Path.Combine(RuntimeEnvironment.GetRuntimeDirectory(), "..", "..", ".."));

    /// <summary>
    /// Starts it when the address is one of this machine and nobody listens there. True when it is worth asking again.
    /// Whoever comes while it starts waits for the same one.
    /// </summary>
    public static Task<bool> StartFor(string address)
    {
        lock (Gate)
            return _start is { IsCompleted: false } ? _start : _start = Start(address);
    }

    /// <summary>Whether this answer comes from the server that another user's game has started.</summary>
    public static bool IsOfAnotherUser(string address, JsonElement list) =>
        IsHere(address) && list.TryGetProperty("user", out var user) && user.ToString() != Environment.UserName;

    public static string NextTo(string address)
    {
        var next = new UriBuilder(address);
        next.Port++;
        return next.Uri.AbsoluteUri;
    }

    private static bool IsHere(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri is { Scheme: "http", IsLoopback: true };

    private static async Task<bool> Start(string address)
    {
        if (!IsHere(address) || !File.Exists(Program))
            return false;

        var uri = new Uri(address);
        if (!await IsFree(uri).ConfigureAwait(false))
            return false;

        try
        {
            string[] arguments =
                ["--package", App.PackageFolder, "--ports", $"{uri.Port},0,0,0", "--ends-with", "input", .. Accounts()];
            Process = Process.Start(new ProcessStartInfo(Program, arguments)
            {
                Environment = { ["DOTNET_ROOT"] = Runtime },
                RedirectStandardInput = true,
                RedirectStandardOutput = true,
                RedirectStandardError = true,
            })!;

            // It says "ready", or why it ends; most often another one was faster.
            if (await Process.StandardOutput.ReadLineAsync().ConfigureAwait(false) is null)
            {
                var reason = await Process.StandardError.ReadToEndAsync().ConfigureAwait(false);
                Repo.LogWarning(ELogType.Init, $"Practice server has ended: {reason}");
            }

            _ = Process.StandardOutput.BaseStream.CopyToAsync(Stream.Null);
            _ = Process.StandardError.BaseStream.CopyToAsync(Stream.Null);
            return true;
        }
        catch (Exception e)
        {
            Repo.LogError($"Practice server not started: {e.Message}");
            return false;
        }
    }

    // All games of this machine share them, in the user's own folder. Where that cannot be written, they lie with this game.
    private static string[] Accounts()
    {
        try
        {
            var folder = Directory.CreateDirectory(App.UsersFolder).FullName;
            File.Create(Path.Join(folder, Path.GetRandomFileName()), 1, FileOptions.DeleteOnClose).Dispose();
            return [];
        }
        catch (Exception e) when (StoredFile.IsFault(e))
        {
            return ["--data", Path.Join(Path.GetDirectoryName(App.LiveFolder), "server")];
        }
    }

    private static async Task<bool> IsFree(Uri uri)
    {
        try
        {
            using var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
            await socket.ConnectAsync(uri.Host, uri.Port).ConfigureAwait(false);
            return false;
        }
        catch (SocketException e)
        {
            return e.SocketErrorCode == SocketError.ConnectionRefused;
        }
    }
}
