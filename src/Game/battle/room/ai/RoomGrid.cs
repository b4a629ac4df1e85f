namespace Meridel;

/// <summary>One cell of a grid map. It is a view: the map holds the values.</summary>
public sealed class RoomGrid(RoomGridMap map, int row, int col)
{
    private RoomGridMap? mMap = map;

    /// <summary>None after its release.</summary>
    public RoomGridMap? Map => mMap;
    public int Row => row;
    public int Col => col;

    public byte Value
    {
        get => mMap?.WeightAt(row, col) ?? 0;
        set => mMap?.SetWeight(row, col, value);
    }

    /// <summary>The point that stands for it: its corner towards greater x and z.</summary>
    public Vector3 Center => mMap?.PointOf(row, col) ?? Vector3.Zero;

    /// <summary>No card can be dropped there.</summary>
    public bool IsOccupied => mMap is null || mMap.IsOccupiedAt(row, col);

    /// <summary>Tests its ground, when that is due.</summary>
    public void Update() => mMap?.IsOccupiedAt(row, col);

    public void SetNeedUpdate() => mMap?.SetNeedUpdateAt(row, col);

    public void Release() => mMap = null;
}
