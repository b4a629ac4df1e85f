namespace Meridel;

/// <summary>Keeps its children in cells, also when some come or go.</summary>
public class Grid : Component, IEveryFrame
{
    /// <summary>Horizontal fills columns from the top, Vertical fills rows from the left.</summary>
    public enum Arrangement { Horizontal, Vertical }
    public enum Pivot { Left, Right }
    public enum OrderDirection { UP, DOWN }

    private const float interval = 0.3f; // from one placing to the next

    private readonly List<Node> m_ChildListBuf = [];
    private float refreshTime;

    public Arrangement arrangement;

    /// <summary>Right mirrors the places.</summary>
    public Pivot pivot;

    /// <summary>Whether further rows go down or up.</summary>
    public OrderDirection orderDirection = OrderDirection.DOWN;

    /// <summary>Cells in a row or column. 0: all children share one cell.</summary>
    public int maxPerLine;
    public Vector2 cellSize = new(100), spacing = new(10);

    /// <summary>The children slide to their cells, so many units a frame.</summary>
    public bool animateSmoothly;
    public float moveSpeed = 20, smoothlySpeed = 1;

    /// <summary>Inactive children take no cell.</summary>
    public bool hideInactive;

    /// <summary>Before the children are placed.</summary>
    public Action? ResetPositionHandler;

    public bool AnimateSmoothly { get => animateSmoothly; set => animateSmoothly = value; }

    public List<Node> GetChildList(List<Node> list)
    {
        list.Clear();
        for (var i = 0; i < Node.ChildCount; i++)
        {
            if (!hideInactive || Node.Child(i).ActiveInTree)
                list.Add(Node.Child(i));
        }

        return list;
    }

    public Node? GetChild(int index)
    {
        var list = GetChildList(m_ChildListBuf);
        return index >= 0 && index < list.Count ? list[index] : null;
    }

    public int GetIndex(Node trans) => GetChildList(m_ChildListBuf).IndexOf(trans);

    public void AddChild(Node? trans)
    {
        if (!trans.Exists())
            return;

        Adopt(trans);
        trans.Index = Node.ChildCount - 1;
        Reposition();
    }

    /// <summary>Puts a child into a cell, to which it comes from so far away.</summary>
    public void AddChild(Node? trans, int index, Vector3 offset) => Insert(trans, index, CalculateIndexPos(index) + offset);

    /// <summary>Puts a child into a cell, to which it comes from this place.</summary>
    public void AddChildWithPosition(Node? trans, int index, Vector3 position) => Insert(trans, index, position);

    public void RemoveChild(int index)
    {
        if (GetChild(index) is { } child)
            RemoveChild(child);
    }

    public void RemoveChild(Node trans)
    {
        if (GetIndex(trans) < 0)
            return;

        trans.SetParent(null, keepWorld: false); // until the end of the frame it would keep its cell
        trans.Destroy();
        Reposition();
    }

    public void Reposition() => ResetPosition(GetChildList(m_ChildListBuf));

    public void ResetPosition(List<Node> list)
    {
        ResetPositionHandler?.Invoke();
        for (var i = 0; i < list.Count; i++)
        {
            if (!list[i].Exists())
                continue;

            if (animateSmoothly)
                SpringPosition.Begin(list[i], CalculateIndexPos(i), smoothlySpeed, moveSpeed);
            else
                Place(list[i], i);
        }
    }

    /// <summary>The middle of a cell.</summary>
    public Vector3 CalculateIndexPos(int index)
    {
        var (line, place) = maxPerLine > 0 ? Math.DivRem(index, maxPerLine) : (0, 0);
        var (column, row) = arrangement == Arrangement.Horizontal ? (line, place) : (place, line);
        var x = (column + 0.5f) * cellSize.X + column * spacing.X;
        var y = orderDirection == OrderDirection.DOWN
            ? -(row + 0.5f) * cellSize.Y - row * spacing.Y
            : (row - 0.5f) * cellSize.Y + row * spacing.Y;
        return new(pivot == Pivot.Right ? -x : x, y, 0);
    }

    /// <summary>Places all at once, as if this cell were gone: those after it move up by one.</summary>
    public void RefreshPosition(int index)
    {
        var list = GetChildList(m_ChildListBuf);
        for (var i = 0; i < list.Count; i++)
            Place(list[i], i > index ? i - 1 : i);
    }

    public void EveryFrame()
    {
        refreshTime += Clock.StepLength;
        if (refreshTime <= interval)
            return;

        refreshTime = 0;
        Reposition();
    }

    protected override void OnStarted()
    {
        var smoothly = animateSmoothly;
        animateSmoothly = false;
        Reposition();
        animateSmoothly = smoothly;
    }

    protected override void OnDestroyed() => ResetPositionHandler = null;

    private void Insert(Node? child, int index, Vector3 from)
    {
        if (!child.Exists() || child.Parent == Node && child.Index == index)
            return;

        Adopt(child);
        child.Index = index;
        if (child.Get<UiRect>() is not null)
            child.Anchored = from;

        Reposition();
    }

    private void Adopt(Node child)
    {
        child.SetParent(Node);
        child.LocalScale = Vector3.One;
        child.Rotation = Quaternion.Identity;
    }

    private void Place(Node child, int index) =>
        SpringPosition.SetAnchoredPosition(child, CalculateIndexPos(index), cellSize.X, cellSize.Y);
}
