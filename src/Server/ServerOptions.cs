using System.Globalization;
using System.Net;

namespace Meridel.Server;

/// <summary>What the command line says.</summary>
internal sealed record ServerOptions(string Package)
{
    public const string Help = """
        --package FOLDER           the built content
        --data FOLDER              accounts of their own
        --ports 9150,9160,9161     HTTP, login, lobby; 0 takes a free one
        --address 0.0.0.0          listen there, too, not on this machine alone
        --resources FOLDER         offer the update that "content publish" has written there
        --code 1                   the server list says: 1 maintenance, 2 new version, -2 refused
        --fault skip@25017         the next such message or request goes wrong; with * at the end all of them
        """;

    public string Data { get; init; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "Meridel", "server");

    public int[] Ports { get; init; } = [9150, 9160, 9161];
    public IPAddress? Address { get; init; }
    public string? Resources { get; init; }
    public int Code { get; init; }
    public string[] Faults { get; init; } = [];

    public static bool TryRead(string[] args, out ServerOptions options, out string problem)
    {
        options = new ServerOptions(Path.Combine(AppContext.BaseDirectory, "..", "package"));
        try
        {
            for (var i = 0; i < args.Length; i += 2)
                options = options.With(args[i], i + 1 < args.Length ? args[i + 1] : throw new FormatException("needs a value"));

            problem = "";
            return true;
        }
        catch (Exception e) when (e is FormatException or OverflowException)
        {
            problem = $"Not understood: {string.Join(' ', args)} ({e.Message})";
            return false;
        }
    }

    private ServerOptions With(string name, string value) => name switch
    {
        "--package" => this with { Package = value },
        "--data" => this with { Data = value },
        "--ports" => this with { Ports = ReadPorts(value) },
        "--address" => this with { Address = IPAddress.Parse(value) },
        "--resources" => this with { Resources = value },
        "--code" => this with { Code = int.Parse(value, CultureInfo.InvariantCulture) },
        "--fault" => this with { Faults = [.. Faults, value] },
        _ => throw new FormatException($"there is no {name}"),
    };

    private static int[] ReadPorts(string value)
    {
        var ports = Array.ConvertAll(value.Split(','), port => (int)ushort.Parse(port, CultureInfo.InvariantCulture));
        return ports.Length >= 3 ? ports : throw new FormatException("three ports are needed");
    }
}
