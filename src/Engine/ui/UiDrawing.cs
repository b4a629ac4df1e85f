namespace Engine;

/// <summary>What the renderer draws of the interface, as the layout phase left it.</summary>
internal static class UiDrawing
{
    /// <summary>The lowest first. Cameras draw those with their own name on, the screen those without a camera.</summary>
    public static List<UiLayer> Layers => UiTree.Layers;

    /// <summary>
    /// The layer that a drawable below a canvas sorts with: after its triangles, or before them with a negative order.
    /// Null: none.
    /// </summary>
    public static UiLayer? LayerOf(Node node)
    {
        for (var above = node; above is not null; above = above.Parent)
        {
            if (above.HasCanvas
                && above.Get<Canvas>() is { IsRunning: true } canvas
                && (canvas.OwnOrder || canvas.Root == canvas))
                return canvas.Layer;
        }

        return null;
    }
}
