namespace Engine;

/// <summary>The box that a component takes up, as <see cref="GroundCells"/> keeps it.</summary>
internal abstract class Footprint(GroundCells cells, Component owner) : PoseWatcher
{
    public readonly Component Owner = owner;
    public Vector3 Low, High;

    /// <summary>A mask of those that it is on. Walkers are on all.</summary>
    public int LayerMask = ~0;

    // The notes of the cells.
    public CellRange Cells = CellRange.None;
    public int Place = -1;
    public bool HasMoved;

    /// <summary>Sets the box and the layers. It must read the node's pose.</summary>
    public abstract void Measure();

    public override void Moved() => cells.NoteMove(this);
}
