/*
 * Turns the command line into the settings of the practice server. TryRead starts from defaults
 * and hands each pair of name and value to With, which returns a changed copy, so pairs may come
 * in any order. The parsers report bad input by throwing, and TryRead turns that into false and a
 * problem to print. The ports are one list, indexed by the values of Service.
 */
using System.Globalization;
using System.Net;

namespace Meridel.Server;

/// <summary>In the order of their ports.</summary>
internal enum Service { Http, Login, Lobby, Battle }

/// <summary>What the command line says.</summary>
internal sealed record ServerOptions(string Package)
{
    public const string Help = """
        --package FOLDER           the built content
        --data FOLDER              accounts and replays of their own
        --ports 9150,9160,9161,0   HTTP, login, lobby, battle; 0 or none takes a free one
        --address 0.0.0.0          listen there, too, not on this machine alone
        --resources FOLDER         offer the update that "content publish" has written there
        --news page.html           what the game shows as news; a changed page opens once by itself
        --code 1                   the server list says: 1 maintenance, 2 new version, -2 refused
        --seed 7                   the same hands and the same computer every time
        --seconds 180              how long a battle lasts
        --ends-with input          soon after its standard input has ended: so the game starts it
        --fault skip@25017         the next such message or request goes wrong; with * at the end all of them
        """;

    /// <summary>
    /// Worked out when first read, unless --data has set it.
    /// </summary>
    public string Data { get => field ??= Path.Combine(App.UsersFolder, "server"); init; }

    /// <summary>
    /// The order must match Service, since PortOf uses its values as indexes.
    /// </summary>
    public int[] Ports { get; init; } = [9150, 9160, 9161, 9162];
    public IPAddress? Address { get; init; }
    public string? Resources { get; init; }
    public string? News { get; init; }
    public int Code { get; init; }
    public Faults.Fault[] Faults { get; init; } = [];
    public int? Seed { get; init; }

    /// <summary>Whoever has started the server needs it as long as he holds its standard input open.</summary>
    public bool EndsWithInput { get; init; }

    /// <summary>Whose game has started it.</summary>
    public string User { get; init; } = Environment.UserName;

    /// <summary>The length of every battle but the tutorial.</summary>
    public ushort Seconds { get; init; } = 180;

    /// <summary>The most at a time.</summary>
    public int Connections { get; init; } = Gate.MostPossible();

    /// <summary>
    /// A list that is too short gives 0, which asks for a free port: after "--ports 9150,9160" the
    /// lobby and the battle get 0, not their defaults, because the option replaces the whole list.
    /// </summary>
    public int PortOf(Service service) => Ports.ElementAtOrDefault((int)service);

    public static bool TryRead(string[] args, out ServerOptions options, out string problem)
    {
        options = new ServerOptions(Path.Combine(AppContext.BaseDirectory, "..", "package"));
        try
        {
            // A name without a value throws here, inside the try, so it is reported like any other
            // bad argument. On failure, options keeps the pairs taken before it.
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

    /// <summary>
    /// Repeating an option replaces its value, except for --fault, which adds to the list. A new
    /// parser should throw FormatException or OverflowException on bad input, since TryRead catches
    /// no others.
    /// </summary>
    private ServerOptions With(string name, string value) => name switch
    {
        "--package" => this with { Package = value },
        "--data" => this with { Data = value },
        "--ports" => this with { Ports = ReadPorts(value) },
        "--address" => this with { Address = IPAddress.Parse(value) },
        "--resources" => this with { Resources = value },
        "--news" => this with { News = File.Exists(value) ? value : throw new FormatException($"there is no page {value}") },
        "--code" => this with { Code = int.Parse(value, CultureInfo.InvariantCulture) },
        "--seed" => this with { Seed = int.Parse(value, CultureInfo.InvariantCulture) },
        "--seconds" => this with { Seconds = ReadSeconds(value) },
        "--ends-with" when value == "input" => this with { EndsWithInput = true },
        "--fault" => this with { Faults = [.. Faults, Server.Faults.Fault.Parse(value)] },
        _ => throw new FormatException($"there is no {name}"),
    };

    /// <summary>
    /// Parsing as ushort keeps each port within 0 to 65535: 70000 overflows and is refused. An
    /// empty place between commas is refused as well, so a free port has to be written as 0.
    /// </summary>
    private static int[] ReadPorts(string value) =>
        Array.ConvertAll(value.Split(','), port => (int)ushort.Parse(port, CultureInfo.InvariantCulture));

    // The game counts the frames of births in 15 bits.
    private static ushort ReadSeconds(string value) =>
        ushort.Parse(value, CultureInfo.InvariantCulture) is >= 1 and <= 1000 and var seconds
            ? seconds
            : throw new FormatException("a battle lasts 1 to 1000 seconds");
}
