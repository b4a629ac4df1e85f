using System.Globalization;
using System.Reflection;

namespace Duel;

/// <summary>What the battles meet. On the command line: name=value, and a switch by its name alone.</summary>
internal sealed class Options
{
    public int Battles { get; private set; } = 1;

    /// <summary>Of the server, the decks and the players' moves.</summary>
    public int Seed { get; private set; } = 1;

    /// <summary>Both games draw the same numbers. Otherwise each has its own, and the battles must be the same all the same.</summary>
    public bool SameSeed { get; private set; }

    /// <summary>The number of the first battle.</summary>
    public int First { get; private set; }

    /// <summary>The length of a battle.</summary>
    public int Seconds { get; private set; } = 180;

    /// <summary>Drawn frames a second, in either game.</summary>
    public float Fps0 { get; private set; } = 30;
    public float Fps1 { get; private set; } = 30;

    /// <summary>Seconds to the server and back, and how much longer it may take at times.</summary>
    public float Lag0 { get; private set; }
    public float Lag1 { get; private set; }
    public float Jitter { get; private set; }

    /// <summary>Frames of 50 to 400 ms, per minute and game.</summary>
    public int Hiccups { get; private set; }

    /// <summary>Seconds that game 1 stands still, as when its machine is busy.</summary>
    public float Halt { get; private set; }

    /// <summary>The length of one frame of game 1 while the stage is set up, as when it loads slowly.</summary>
    public float Late { get; private set; }

    /// <summary>How often game 1 loses its connection, and the seconds until the server lets it in again. From 55 on it may give up.</summary>
    public int Cut { get; private set; }
    public float Away { get; private set; }

    /// <summary>The second at which game 1 is ended and a new one started; 0 = never.</summary>
    public int Restart { get; private set; }

    /// <summary>Game 1 has fought the computer before, for so many seconds.</summary>
    public int Before { get; private set; }

    /// <summary>Game 1 is on another machine: a small upright screen, few effects, no sound, a player who looks elsewhere.</summary>
    public bool Odd { get; private set; }

    /// <summary>Game 1 saves memory, as docs/architecture.md tells.</summary>
    public bool Frugal { get; private set; }

    /// <summary>Files are read by other threads, so loads end in other frames each time.</summary>
    public bool AsyncLoads { get; private set; }

    /// <summary>Game 0 also watches the replay, which must show the same.</summary>
    public bool Replay { get; private set; }

    /// <summary>Game 1 errs in the last digits, as another processor might. The battles must differ.</summary>
    public bool Nudge { get; private set; }

    /// <summary>Shows the battle on the step before the first difference, and on that step.</summary>
    public bool Trace { get; private set; }

    /// <summary>With a path, writes each step that a game has seen into PATH-battle-game.txt.</summary>
    public string O { get; private set; } = "";

    public static Options Parse(string[] arguments)
    {
        var options = new Options();
        foreach (var argument in arguments)
        {
            var (name, value) = argument.Split('=') is [var first, var second] ? (first, second) : (argument, "true");
            var property = typeof(Options).GetProperty(name, BindingFlags.IgnoreCase | BindingFlags.Public | BindingFlags.Instance)
                ?? throw new ArgumentException($"There is no option {name}");
            property.SetValue(options, Convert.ChangeType(value, property.PropertyType, CultureInfo.InvariantCulture));
        }

        return options;
    }
}
