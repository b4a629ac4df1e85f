/*
 * Searches the drawn shapes from the uppermost down for nodes that lie under a point and may take
 * the pointer. First stops at the first match, while Find can gather them all. For each shape
 * Covers tests the geometry, then Consents climbs the tree to ask canvases, groups and filters.
 */
namespace Engine;

/// <summary>Finds the elements at a point of the screen, as they were drawn last.</summary>
internal static class PointerHits
{
    private static readonly List<Node> Found = [];

    public static Node? First(Vector2 screen, out Camera? camera)
    {
        camera = Find(screen, Found, null, onlyFirst: true);
        var first = Found.Count > 0 ? Found[0] : null;
        Found.Clear();
        return first;
    }

    /// <summary>The uppermost first. Returns the camera that shows the last one found.</summary>
    public static Camera? Find(Vector2 screen, List<Node> into, Canvas? only, bool onlyFirst = false)
    {
        for (var i = UiTree.Layers.Count - 1; i >= 0; i--)
        {
            var layer = UiTree.Layers[i];
            if (!layer.Canvas.IsRunning || layer.Camera is { IsRunning: false })
                continue;

            var root = layer.Canvas.Root;
            var point = root.FromPixels(screen);
            for (var j = layer.Shapes.Count - 1; j >= 0; j--)
            {
                var shape = layer.Shapes[j];
                // Consents stands last, so filters are asked only about shapes under the point.
                if (!shape.TakesPointer || !shape.IsRunning || !layer.Shows(shape.Node) || !UiTree.ScopeOf(shape).Shows(point)
                    || !Covers(shape, root, point, screen) || !Consents(shape.Node, screen, layer.Camera, only))
                    continue;

                if (into.Count == 0 || into[^1] != shape.Node) // two shapes can share a node
                    into.Add(shape.Node);

                if (onlyFirst)
                    return layer.Camera;
            }
        }

        return null;
    }

    private static bool Covers(UiShape shape, Canvas root, Vector2 point, Vector2 screen)
    {
        if (shape.Drawn.Rect is not { } rect)
            return false;

        // The drawn pose serves until the node's stamp changes; then it is worked out anew,
        // relative to the canvas.
        var pose = shape.Node.PoseStamp == shape.Drawn.PoseStamp ? shape.Drawn.Pose : shape.Node.Matrix * root.FromWorld;
        if (MathF.Abs(pose.M13) + MathF.Abs(pose.M23) > 1e-4f)
            return rect.Contains(screen, root.Camera); // turned out of the canvas

        // Undoes the pose to get the point in the shape's own coordinates. With a pose that
        // doubles and moves by (10, 0), the point (16, 4) gives way (6, 4), scale 4 and the result
        // (3, 2).
        var way = point - new Vector2(pose.M41, pose.M42);
        var scale = pose.M11 * pose.M22 - pose.M12 * pose.M21;
        return scale != 0 && rect.Holds(new Vector2(
            (way.X * pose.M22 - way.Y * pose.M21) / scale,
            (way.Y * pose.M11 - way.X * pose.M12) / scale));
    }

    /// <summary>Whether the canvas, all groups and all filters from the node upward let it take the pointer.</summary>
    private static bool Consents(Node node, Vector2 screen, Camera? camera, Canvas? only)
    {
        // Only the nearest running canvas can refuse by its own switch; groups and filters count
        // at every level.
        var hasCanvas = false;
        for (Node? above = node; above is not null; above = above.Parent)
        {
            var components = above.Components;
            for (var i = 0; i < components.Count; i++)
            {
                if (!components[i].IsRunning)
                    continue;

                switch (components[i])
                {
                    case UiGroup { TakesPointer: false }:
                    case Canvas { TakesPointer: false } when !hasCanvas:
                    case IPointerFilter filter when !Takes(filter, screen, camera):
                        return false;
                    case Canvas canvas:
                        hasCanvas = true;
                        if (canvas == only)
                            only = null;
                        break;
                }
            }
        }

        // Meeting the wanted canvas on the way up cleared this, so a value left here means the
        // node lies outside it.
        return only is null;
    }

    private static bool Takes(IPointerFilter filter, Vector2 screen, Camera? camera)
    {
        try
        {
            return filter.Takes(screen, camera);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e);
            // A filter that throws counts as consent, so its element still takes the pointer.
            return true;
        }
    }
}
