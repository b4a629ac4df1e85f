using System.Diagnostics;

namespace Engine;

/// <summary>The answer to a search. It goes back to its pool unless somebody claims it.</summary>
public sealed class GridPath
{
    private static readonly Stack<GridPath> Spares = new();

    private readonly List<object> _owners = [];

    private GridPath()
    {
    }

    /// <summary>From the start to the end, both on free ground, at most a metre apart. An owner may change them.</summary>
    public List<Vector3> Points { get; } = new(16);

    public bool Failed { get; internal set; }

    /// <summary>As it was asked for.</summary>
    public Vector3 From { get; private set; }

    /// <summary>As it was asked for.</summary>
    public Vector3 To { get; private set; }

    public void Claim(object owner)
    {
        if (!_owners.Contains(owner))
            _owners.Add(owner);
    }

    public void Release(object owner)
    {
        if (_owners.Remove(owner) && _owners.Count == 0)
            Spares.Push(this);
    }

    internal static GridPath Take(object owner, Vector3 from, Vector3 to)
    {
        var path = Spares.TryPop(out var spare) ? spare : new GridPath();
        Debug.Assert(path._owners.Count == 0, "A path was claimed after its last owner had released it");
        path.Points.Clear();
        path.Failed = false;
        path.From = from;
        path.To = to;
        path.Claim(owner);
        return path;
    }

    internal static void DropSpares() => Spares.Clear();
}
