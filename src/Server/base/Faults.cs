using System.Globalization;

namespace Meridel.Server;

/// <summary>What the server does wrong when it is asked to, so that the game can be tried against it.</summary>
internal sealed class Faults(Faults.Fault[] fromStart)
{
    private static readonly string[] Kinds =
    [
        "silence", "drop", "skip", "delay", "length", "end", // of a message
        "refuse",                                            // of a service
        "cut", "status", "html", "flip", "stall",            // of a request
    ];

    private readonly Lock _gate = new();
    private readonly List<Fault> _faults = [.. fromStart];

    /// <param name="Target">A message id, a service or the path of a request.</param>
    public sealed record Fault(string Kind, int Value, string Target, bool IsLasting)
    {
        /// <summary>Such as "delay=3000@25017" for the next such message, with "*" at the end for all of them.</summary>
        /// <exception cref="FormatException">The text names no fault.</exception>
        public static Fault Parse(string text)
        {
            if (text.TrimEnd('*').Split('@') is not [var what, var target])
                throw new FormatException($"\"{text}\" is no fault");

            var parts = what.Split('=');
            if (!Kinds.Contains(parts[0]))
                throw new FormatException($"there is no fault \"{parts[0]}\"");

            var value = parts is [_, var number] ? int.Parse(number, CultureInfo.InvariantCulture) : 0;
            return new Fault(parts[0], value, target, IsLasting: text.EndsWith('*'));
        }
    }

    public void Add(string text)
    {
        var fault = Fault.Parse(text);
        lock (_gate)
            _faults.Add(fault);
    }

    public void Clear()
    {
        lock (_gate)
            _faults.Clear();
    }

    /// <summary>What is to go wrong with it now; null = nothing.</summary>
    public Fault? Take(string target)
    {
        lock (_gate)
        {
            var fault = _faults.Find(fault => fault.Target == target);
            if (fault is { IsLasting: false })
                _faults.Remove(fault);

            return fault;
        }
    }
}
