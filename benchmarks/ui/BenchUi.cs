namespace Benchmarks;

internal static class BenchUi
{
    /// <summary>One unit a pixel.</summary>
    public static Node AddCanvas()
    {
        var canvas = new Node("Canvas").Add<Canvas>();
        canvas.FixedScale = 1;
        return canvas.Node;
    }

    /// <summary>An element whose upper left corner lies so far from the parent's.</summary>
    public static T Add<T>(Node parent, float right, float down, float width, float height) where T : Component, new()
    {
        var rect = new Node("Element", parent).Add<UiRect>();
        rect.AnchorLow = rect.AnchorHigh = rect.Pivot = new(0, 1);
        (rect.Place, rect.Extra) = (new(right, -down), new(width, height));
        return rect as T ?? rect.Node.Add<T>();
    }
}
