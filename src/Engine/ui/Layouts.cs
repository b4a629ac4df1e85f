namespace Engine;

/// <summary>What an element wants along one axis.</summary>
internal readonly record struct LayoutSize(float Min, float Preferred, float Flexible);

/// <summary>Settings that layouts follow. They are plain fields, so they are compared with the last ones in each frame.</summary>
internal interface ILayoutSettings
{
    void Check();
}

/// <summary>
/// Keeps layouts up to date. A change marks the outermost layout that it can matter to; widths are settled from there
/// first, then heights, which depend on them where texts wrap.
/// </summary>
internal static class Layouts
{
    // Layouts that push each other for ever go on in the next frame.
    private const int MostRounds = 1000;

    private static readonly List<ILayoutSettings> Watched = [];
    private static readonly Queue<UiRect> Marked = [];
    private static UiRect? _current;

    public static void Watch(ILayoutSettings settings) => Watched.Add(settings);

    public static void Leave(ILayoutSettings settings) => Watched.Remove(settings);

    /// <summary>What this element wants or holds has changed.</summary>
    public static void Mark(UiRect? element)
    {
        UiRect? outermost = null;
        for (var rect = element; rect is not null; rect = ElementAbove(rect))
        {
            rect.Measured[0] = rect.Measured[1] = null;
            rect.IsUnsettled = true;
            if (IsLaidOut(rect))
                outermost = rect;
        }

        if (outermost is null || outermost == _current || outermost.IsMarked)
            return;

        outermost.IsMarked = true;
        Marked.Enqueue(outermost);
    }

    public static void Run()
    {
        for (var i = 0; i < Watched.Count; i++)
            Watched[i].Check();

        for (var round = 0; round < MostRounds && Marked.TryDequeue(out var rect); round++)
        {
            rect.IsMarked = false;
            if (!rect.Exists() || !rect.Node.ActiveInTree)
                continue;

            _current = rect;
            for (var axis = 0; axis < 2; axis++)
            {
                FitToContent(rect, axis);
                Settle(rect, axis);
            }

            _current = null;
        }
    }

    public static void Reset()
    {
        Watched.Clear();
        Marked.Clear();
        _current = null;
    }

    public static LayoutSize Measure(UiRect rect, int axis)
    {
        if (rect.Measured[axis] is { } known)
            return known;

        var size = Content(rect, axis);
        if (rect.Node.Get<LayoutItem>() is { IsRunning: true } item)
        {
            var min = item.Min[axis] > 0 ? item.Min[axis] : size.Min;
            var preferred = item.Preferred[axis] > 0 ? item.Preferred[axis] : size.Preferred;
            size = new LayoutSize(min, Math.Max(min, preferred), item.Flexible[axis]);
        }

        rect.Measured[axis] = size;
        return size;
    }

    private static LayoutSize Content(UiRect rect, int axis)
    {
        if (rect.Node.Get<Layout>() is { IsRunning: true } layout)
            return layout.Measure(axis);

        var preferred = rect.Node.Get<Label>() is { IsRunning: true } label ? label.PreferredAlong(axis) : rect.OwnSize[axis];
        return new LayoutSize(0, preferred, 0);
    }

    /// <summary>The element whose layout gives this one its size.</summary>
    private static UiRect? ElementAbove(UiRect rect)
    {
        var isInLayout = rect.Node.Parent?.Get<Layout>() is { IsRunning: true };
        return isInLayout && !LayoutItem.IsIgnored(rect.Node) ? rect.Node.Parent!.Get<UiRect>() : null;
    }

    private static bool IsLaidOut(UiRect rect) =>
        rect.Node.Get<Layout>() is { IsRunning: true } || rect.Node.Get<FitSize>() is { IsRunning: true };

    private static void FitToContent(UiRect rect, int axis)
    {
        if (rect.Node.Get<FitSize>() is not { IsRunning: true } fit || fit.Of(axis) == Fit.Off || ElementAbove(rect) is not null)
            return;

        var size = Measure(rect, axis);
        rect.SetFittedSize(axis, fit.Of(axis) == Fit.Min ? size.Min : size.Preferred);
    }

    /// <summary>Places what is inside, as far down as something has changed or got another size.</summary>
    private static void Settle(UiRect rect, int axis)
    {
        if (rect.Node.Get<Layout>() is { IsRunning: true } layout)
        {
            layout.Arrange(axis);
            foreach (var cell in layout.Cells)
            {
                if (cell.IsUnsettled)
                    Settle(cell, axis);
            }
        }

        if (axis == 1)
            rect.IsUnsettled = false;
    }
}
