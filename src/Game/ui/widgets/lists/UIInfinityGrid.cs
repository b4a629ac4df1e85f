using System.Collections;

namespace Meridel;

/// <summary>Fills an item with the data of this index, which may lie past their end.</summary>
public delegate void UpdateChildrenCallbackDelegate(int index, Node trans);

/// <summary>
/// A list of any length on a few items. The content of a scroll view is as long as all data need; its children stand
/// where the view is, and those that have left it on one side are filled anew and go to the other.
/// </summary>
public sealed class UIInfinityGrid : Component
{
    private readonly List<UiRect> children = []; // in the order of their data
    private int realIndex = -1;                  // of the last child's data
    private int amount, diffAmount;              // data, and how many fewer they are than when they were last shown
    private bool hasInit;

    private UiRect rectTrans = null!;
    private GridLayout gridLayout = null!;
    private ScrollView? scrollView;
    private Vector2 gridLayoutPos, _firstPlace; // of the content, and of the first item in it

    /// <summary>The list rests while it has fewer items.</summary>
    public int minAmount;

    public UpdateChildrenCallbackDelegate? updateChildrenCallback;

    /// <summary>Of a list that scrolls sideways: the item that must have left the view before its column moves on.</summary>
    public int ChangeIndex { get; set; }

    private bool IsVertical => gridLayout.Constraint == GridConstraint.Columns;
    private int Axis => IsVertical ? 1 : 0;
    private int InLine => Math.Max(gridLayout.Count, 1);
    private float Spacing => gridLayout.Spacing[Axis];
    private float Step => gridLayout.CellSize[Axis] + Spacing;
    private int FirstIndex => realIndex - children.Count + 1;

    /// <summary>Shows the list from its beginning, one frame later.</summary>
    public void Init() => Begin(IsFast: false);

    public void FastInit() => Begin(IsFast: true);

    public IEnumerator InitChildren(bool IsFast)
    {
        if (!IsFast)
        {
            // Meanwhile the player need not see items without data.
            for (var i = 0; i < Node.ChildCount && !hasInit; i++)
                Node.Child(i).Active = false;

            yield return null;
        }

        if (!hasInit && !TakeOver())
            yield break;

        children.Clear();
        for (var i = 0; i < Node.ChildCount; i++)
        {
            if (Node.Child(i).Get<UiRect>() is { } item)
                children.Add(item);
        }

        hasInit = true;
        diffAmount = 0;
        rectTrans.Place = gridLayoutPos;
        FitContent();
        ShowFrom(0);
    }

    /// <summary>How many data there are. What the items show stays until they are told to update.</summary>
    public void SetAmount(int count)
    {
        diffAmount += amount - count;
        amount = count;
        if (!hasInit)
            return;

        FitContent();
        for (var i = 0; i < children.Count; i++)
            children[i].Node.Active = FirstIndex + i < amount;
    }

    /// <summary>The data have changed. A list that needs no more than its items goes back to its beginning.</summary>
    public void ForceUpdateChildren()
    {
        if (amount <= minAmount)
            Begin(IsFast: hasInit);
        else
            ForceUpdateCurrChildren();
    }

    public void ForceUpdateCurrChildren()
    {
        UpdateAddDeleteChildren(diffAmount);
        diffAmount = 0;
    }

    /// <summary>Fills all items anew after the data have become so many fewer.</summary>
    public void UpdateAddDeleteChildren(int diffAmount)
    {
        if (!hasInit)
            return;

        if (diffAmount > 0)
            HoldEnd();

        ShowFrom(WantedLine());
    }

    public void UpdateChildrenCallback(int index, Node child) => updateChildrenCallback?.Invoke(index, child);

    public void ScrollCallback(Vector2 value) => UpdateChildren();

    /// <summary>The view has moved: lines that have left it go to its other side.</summary>
    public void UpdateChildren()
    {
        if (!hasInit || children.Count < minAmount || children.Count == 0)
            return;

        var first = WantedLine() * InLine;
        if (Math.Abs(first - FirstIndex) >= children.Count)
        {
            ShowFrom(first / InLine);
            return;
        }

        while (FirstIndex < first)
            MoveToEnd(children[0]);

        while (FirstIndex > first)
            MoveToStart(children[^1]);
    }

    /// <summary>Gives the items back to the layout, until the next Init.</summary>
    public void ResetUI()
    {
        if (!hasInit)
            return;

        foreach (var item in children)
            item.Node.Active = true;

        gridLayout.Enabled = true;
        Node.Get<FitSize>()?.Enabled = true;
        rectTrans.Place = gridLayoutPos;
        children.Clear();
        (amount, diffAmount, realIndex) = (0, 0, -1);
        hasInit = false;
    }

    protected override void OnDestroyed() => scrollView?.Moved -= UpdateChildren;

    private void Begin(bool IsFast)
    {
        if (Node.ActiveInTree)
            Run(InitChildren(IsFast));
    }

    /// <summary>Has the layout place the items once. From then on only this moves them.</summary>
    private bool TakeOver()
    {
        if (Node.GetAbove<ScrollView>() is not { } view || Node.Get<GridLayout>() is not { } grid
            || Node.Get<UiRect>() is not { } rect || Node.ChildCount == 0)
        {
            Repo.LogError($"{Utility.objectName(Node)} is no list: it needs a scroll view above, a grid layout and items");
            return false;
        }

        (gridLayout, rectTrans) = (grid, rect);
        for (var i = 0; i < Node.ChildCount; i++)
            Node.Child(i).Active = true;

        rect.LayOutNow();
        grid.Enabled = false;
        Node.Get<FitSize>()?.Enabled = false;
        gridLayoutPos = rect.Place;
        _firstPlace = Node.Child(0).Get<UiRect>()?.Place ?? default;
        if (scrollView != view)
        {
            scrollView?.Moved -= UpdateChildren;
            view.Moved += UpdateChildren;
            scrollView = view;
        }

        return true;
    }

    /// <summary>Makes the content as long as the data need.</summary>
    private void FitContent()
    {
        var padding = gridLayout.Padding;
        var length = Math.Max(0, Lines(amount) * Step - Spacing) + (IsVertical ? padding.Y + padding.W : padding.X + padding.Z);
        if (IsVertical)
            rectTrans.SetHeight(length);
        else
            rectTrans.SetWidth(length);
    }

    /// <summary>The line of data that the first items should show. They stay as long as they reach over the whole view.</summary>
    private int WantedLine()
    {
        var (start, length) = Seen();
        var gone = (int)MathF.Floor((start + Spacing) / Step);             // lines that end before the view
        var last = (int)MathF.Floor((start + length + Spacing) / Step);    // the last one that may begin in it
        var wanted = Math.Min(FirstIndex / InLine, last - children.Count / InLine + 1);
        wanted = Math.Max(wanted, IsVertical ? gone : gone - ChangeIndex / InLine);
        return Math.Clamp(wanted, 0, Lines(Math.Max(0, amount - children.Count)));
    }

    /// <summary>Where the view begins, from the first line on, and how long it is.</summary>
    private (float Start, float Length) Seen()
    {
        var view = (scrollView!.View.OrNull() ?? scrollView.Node.Get<UiRect>())!;
        var (area, content) = (view.Area, rectTrans.Area);
        var corner = Node.ToLocal(view.Node.ToWorld(new(area.X, area.Y + area.Height, 0)));
        return IsVertical
            ? (content.Y + content.Height - gridLayout.Padding.W - corner.Y, area.Height)
            : (corner.X - content.X - gridLayout.Padding.X, area.Width);
    }

    /// <summary>When there is less than was shown, the view ends with the last line, without a jump of the items in it.</summary>
    private void HoldEnd()
    {
        var (start, length) = Seen();
        var beyond = Math.Min(start, start + length - (Lines(amount) * Step - Spacing));
        if (beyond <= 0)
            return;

        var place = rectTrans.Place;
        place[Axis] += IsVertical ? -beyond : beyond;
        rectTrans.Place = place;
    }

    private void ShowFrom(int line)
    {
        realIndex = line * InLine + children.Count - 1;
        for (var i = 0; i < children.Count; i++)
            Show(children[i], FirstIndex + i);
    }

    private void MoveToEnd(UiRect item)
    {
        children.RemoveAt(0);
        children.Add(item);
        item.Node.Index = Node.ChildCount - 1;
        realIndex++;
        Show(item, realIndex);
    }

    private void MoveToStart(UiRect item)
    {
        children.RemoveAt(children.Count - 1);
        children.Insert(0, item);
        item.Node.Index = 0;
        realIndex--;
        Show(item, FirstIndex);
    }

    private void Show(UiRect item, int index)
    {
        var (line, place) = Math.DivRem(index, InLine);
        var step = gridLayout.CellSize + gridLayout.Spacing;
        item.Place = _firstPlace + (IsVertical ? new Vector2(place, -line) : new Vector2(line, -place)) * step;
        item.Node.Active = index < amount;

        // Scripts of upright lists are used to hear of items past the data too.
        if (IsVertical || index < amount)
            UpdateChildrenCallback(index, item.Node);
    }

    private int Lines(int items) => (items + InLine - 1) / InLine;
}
