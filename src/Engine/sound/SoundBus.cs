namespace Engine;

/// <summary>A group of sources that is turned up and down as one.</summary>
public sealed class SoundBus : EngineObject
{
    internal const string Master = "Master";

    private const int MostParents = 8; // also ends a ring of buses that are each other's parents

    private static readonly Dictionary<string, SoundBus> All = [];

    public float Volume = 1;

    /// <summary>Null only for "Master" and what is to pass it by.</summary>
    public SoundBus? Parent;

    /// <summary>"Master", "Music", "Sounds" or a group of the game, made when first asked for.</summary>
    public static SoundBus Named(string name)
    {
        if (!All.TryGetValue(name, out var bus))
            All[name] = bus = new SoundBus { Name = name, Parent = name == Master ? null : Named(Master) };

        return bus;
    }

    /// <summary>Of this bus and all above it.</summary>
    internal float Gain
    {
        get
        {
            var gain = 1f;
            var bus = this;
            for (var i = 0; bus is not null && i < MostParents; i++, bus = bus.Parent)
                gain *= SoundSource.Hold(bus.Volume);

            return gain;
        }
    }

    internal static void Reset() => All.Clear();
}
