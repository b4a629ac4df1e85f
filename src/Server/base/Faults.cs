using System.Globalization;

namespace Meridel.Server;

/// <summary>What the server does wrong when it is asked to, so that the game can be tried against it.</summary>
internal sealed class Faults
{
    private static readonly string[] Kinds =
    [
        "silence", "drop", "skip", "delay", "length", "end", // of a message
        "refuse",                                            // of a service
        "cut", "status", "html", "flip", "stall",            // of a request
    ];

    private readonly Lock _gate = new();
    private readonly List<Fault> _faults = [];

    /// <param name="Target">A message id, a service or the path of a request.</param>
    public sealed record Fault(string Kind, int Value, string Target, bool IsLasting);

    public Faults(string[] faults)
    {
        foreach (var fault in faults)
            Add(fault);
    }

    /// <summary>Such as "delay=3000@25017" for the next such message, with "*" at the end for all of them.</summary>
    public void Add(string text)
    {
        var isLasting = text.EndsWith('*');
        if (text.TrimEnd('*').Split('@') is not [var kind, var target])
            throw new FormatException($"\"{text}\" is no fault");

        var value = kind.Split('=') is [_, var number] ? int.Parse(number, CultureInfo.InvariantCulture) : 0;
        kind = kind.Split('=')[0];
        if (!Kinds.Contains(kind))
            throw new FormatException($"there is no fault \"{kind}\"");

        lock (_gate)
            _faults.Add(new Fault(kind, value, target, isLasting));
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
