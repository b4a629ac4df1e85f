using System.Collections;

namespace Meridel;

/// <summary>Makes pages of the cells in a horizontal scroll view: after a drag it settles on one. The first page is 0.</summary>
public sealed class ScrollPage : Component, IDragBegan, IDragged, IDragEnded, IAfterFrame
{
    public delegate void UpdateChangeValue(int page);

    private const float Tolerance = 0.001f; // pages; a rounding error turns none

    private ScrollView? scroll;
    private UiRect? m_Content, m_ViewPort;
    private Bounds m_DefContentBounds; // when the drag began
    private float newHor;              // where it settles, 0 to 1
    private int index;                 // frames of the settling so far
    private bool isMoving;
    private int m_PageIndex = 1;

    /// <summary>Frames that it takes to settle.</summary>
    public float maxFPS = 5;

    /// <summary>Pixels that the pointer must travel to turn a page.</summary>
    public int offsetPosX = 100;

    /// <summary>With the current page; when that changes under the pointer; with the page that a long drag ends on.</summary>
    public UpdateChangeValue? updateBeginDragValue, updateDragValue, updateEndDragValue;

    public int PageIndex => m_PageIndex;

    private float PageWidth => m_Content?.Node.Get<GridLayout>()?.CellSize.X ?? 0;

    /// <summary>How far the content can move.</summary>
    private float Range => GetBounds().Extents.X * 2 - m_ViewPort!.Area.Width;

    /// <summary>Does nothing: only drags change the page.</summary>
    public void SetPageIndex(int pageIndex) { }

    /// <summary>The content, as the view sees it.</summary>
    public Bounds GetBounds()
    {
        if (m_Content is null || m_ViewPort is null)
            return default;

        Span<Vector3> corners = stackalloc Vector3[4];
        m_Content.GetCorners(corners);
        var low = new Vector3(float.MaxValue);
        var high = new Vector3(float.MinValue);
        foreach (var corner in corners)
        {
            var point = m_ViewPort.Node.ToLocal(corner);
            low = Vector3.Min(low, point);
            high = Vector3.Max(high, point);
        }

        return new Bounds((low + high) / 2, (high - low) / 2);
    }

    public void DragBegan(PointerData p)
    {
        if (isMoving)
        {
            Settle(1);
            (scroll as IDragBegan)?.DragBegan(p); // the view may have gripped the content between two pages
        }

        m_DefContentBounds = GetBounds();
        updateBeginDragValue?.Invoke(m_PageIndex);
    }

    public void Dragged(PointerData p)
    {
        if (Travel(p) < offsetPosX)
            return;

        var page = PageAhead(p);
        if (page == m_PageIndex)
            return;

        m_PageIndex = page;
        updateDragValue?.Invoke(page);
    }

    public void DragEnded(PointerData p)
    {
        var edge = LeftEdge(m_DefContentBounds);
        isMoving = true;
        if (Travel(p) > offsetPosX)
        {
            var page = PageAhead(p);
            edge = -page * PageWidth;
            updateEndDragValue?.Invoke(page);
        }

        newHor = Range > 0 ? Math.Clamp((m_ViewPort!.Area.X - edge) / Range, 0, 1) : 0;
    }

    void IAfterFrame.AfterFrame()
    {
        if (isMoving)
            Settle(++index / maxFPS);
    }

    /// <summary>Runs the callback once the view has settled.</summary>
    public void FinishDrag(Action? callback)
    {
        if (isMoving)
            Game.Instance!.Run(AfterSettling(callback));
        else
            callback?.Invoke();
    }

    protected override void OnStarted()
    {
        scroll = Node.Get<ScrollView>();
        m_Content = scroll?.Content;
        m_ViewPort = scroll?.View ?? Node.Get<UiRect>() ?? Node.Add<UiRect>();
    }

    private static float Travel(PointerData p) => MathF.Abs(p.PressPosition.X - p.Position.X);

    private static float LeftEdge(Bounds box) => box.Center.X - box.Extents.X;

    /// <summary>The next page in the direction of the drag; none before the first or behind the last.</summary>
    private int PageAhead(PointerData p)
    {
        if (PageWidth <= 0 || Range <= 0)
            return 0;

        var pages = -LeftEdge(GetBounds()) / PageWidth;
        var isBackwards = p.Position.X > p.PressPosition.X;
        var page = isBackwards ? MathF.Floor(pages + Tolerance) : MathF.Ceiling(pages - Tolerance);
        return (int)Math.Clamp(page, 0, MathF.Ceiling(Range / PageWidth - Tolerance));
    }

    /// <summary>Covers a share of the way that is left.</summary>
    private void Settle(float share)
    {
        scroll?.Position = scroll.Position with { X = float.Lerp(scroll.Position.X, newHor, Math.Min(share, 1)) };
        if (share < 1)
            return;

        isMoving = false;
        index = 0;
    }

    private IEnumerator AfterSettling(Action? callback)
    {
        yield return null;
        for (var frame = 0; frame < maxFPS; frame++)
            yield return null;

        callback?.Invoke();
    }
}
