namespace Meridel;

/// <summary>
/// Darkens the screen but for a hole over its target, and lets the pointer through only there. The target is anchored
/// at the middle of the mask.
/// </summary>
public sealed class GuideHighlightMask : UiShape, IPointerFilter, IEveryFrame
{
    private const float HoleShare = 0.9f; // of the target: a tap on the very edge of the hole still passes

    /// <summary>The target.</summary>
    public UiRect? arrow;

    /// <summary>Of the hole.</summary>
    public Vector2 center, size = new(100, 100);

    public void SetArrow(Node? arrowRT) => arrow = arrowRT.OrNull()?.Get<UiRect>() ?? arrow;

    void IEveryFrame.EveryFrame() => DoUpdate();

    /// <summary>Lays the hole over the target.</summary>
    public void DoUpdate()
    {
        if (arrow.OrNull() is not { } target)
            return;

        var hole = new Vector2(target.Area.Width, target.Area.Height) * HoleShare;
        if (center == target.Place && size == hole)
            return;

        center = target.Place;
        size = hole;
        MarkDirty();
    }

    public bool Takes(Vector2 screen, Camera? camera) => arrow.OrNull() is not { } target || !target.Contains(screen, camera);

    protected override void Build(UiMesh mesh)
    {
        var area = Node.Get<UiRect>()?.Area ?? default;
        var low = new Vector2(area.X, area.Y);
        var high = low + new Vector2(area.Width, area.Height);
        var holeLow = center - size / 2;
        var holeHigh = center + size / 2;

        AddBand(mesh, low.X, low.Y, holeLow.X, high.Y);
        AddBand(mesh, holeLow.X, holeHigh.Y, holeHigh.X, high.Y);
        AddBand(mesh, holeHigh.X, low.Y, high.X, high.Y);
        AddBand(mesh, holeLow.X, low.Y, holeHigh.X, holeLow.Y);
    }

    private void AddBand(UiMesh mesh, float left, float bottom, float right, float top) =>
        mesh.AddQuad([Corner(left, bottom), Corner(left, top), Corner(right, top), Corner(right, bottom)]);

    private Vertex Corner(float x, float y) => new() { Position = new Vector3(x, y, 0), Color = Vertex.Pack(Color) };
}
