using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The triangles of one canvas that takes a place of its own in the drawing order.</summary>
internal sealed class UiLayer(Canvas canvas)
{
    private readonly List<UiShape> _shapes = [];
    private readonly GrowingArray<Vertex> _vertices = new();
    private readonly GrowingArray<UiBatch> _batches = new();
    private int _seenGeneration;
    private (float, Vector2) _seenGrid;

    /// <summary>The canvas itself: a root, or one below with an order of its own.</summary>
    public readonly Canvas Canvas = canvas;

    /// <summary>Null: drawn over everything, where 1 world unit is 1 pixel and the origin is bottom left.</summary>
    public Camera? Camera { get; private set; }

    public int Order { get; private set; }

    /// <summary>From the vertices to the world.</summary>
    public Matrix4x4 Matrix { get; private set; }

    public Vertex[] Vertices => _vertices.Items;

    public int VertexCount => _vertices.Count;

    public UiBatch[] Batches => _batches.Items;

    public int BatchCount => _batches.Count;

    /// <summary>Grows when a vertex or a batch has changed, so a buffer on the graphics card may be kept until then.</summary>
    public int Stamp { get; private set; }

    /// <summary>Its shapes, the lowest first.</summary>
    public List<UiShape> Shapes => _shapes;

    /// <summary>Its place among the layers as the tree has them.</summary>
    public int TreeOrder { get; set; }

    public void Clear() => _shapes.Clear();

    public void Add(UiShape shape, UiRect? rect, int scope)
    {
        if (shape.Drawn.Layer != this)
            shape.Drawn = new UiShapePlace { Layer = this, First = -1 };

        shape.Drawn.Rect = rect;
        shape.Drawn.Scope = scope;
        _shapes.Add(shape);
    }

    /// <summary>The camera shows this node's layer; without one all are shown.</summary>
    public bool Shows(Node node) => Camera is null || (Camera.Layers & 1 << node.Layer) != 0;

    public void TakeOrder()
    {
        Camera = Canvas.Root.Camera.OrNull();
        Order = Canvas.Order;
    }

    public bool IsBelow(UiLayer other)
    {
        var depths = DepthOf(this).CompareTo(DepthOf(other));
        if (depths != 0)
            return depths < 0;

        return Order != other.Order ? Order < other.Order : TreeOrder < other.TreeOrder;

        static float DepthOf(UiLayer layer) => layer.Camera?.Depth ?? float.PositiveInfinity;
    }

    /// <summary>Rebuilds what is dirty, and writes only those vertices anew that have changed or moved.</summary>
    public void Update(ReadOnlySpan<UiScope> scopes, bool haveScopesChanged)
    {
        var root = Canvas.Root;
        Matrix = root.Node.Matrix;

        var grid = (root.PixelsPerUnit, root.Pixels);
        var isAllStale = grid != _seenGrid || _seenGeneration != GlyphAtlas.Generation;
        (_seenGrid, _seenGeneration) = (grid, GlyphAtlas.Generation);

        var hasChanged = haveScopesChanged || isAllStale;
        var countBefore = _vertices.Count;
        _vertices.Count = 0;
        foreach (var shape in _shapes)
        {
            ref var drawn = ref shape.Drawn;
            ref readonly var scope = ref scopes[drawn.Scope];
            drawn.IsStale |= isAllStale | Move(shape, root, isAllStale);

            var scale = shape.IgnoresScale ? 1 : UnitsOf(drawn.ToCanvas);
            var isShown = shape.Material is not { IsDestroyed: true } && Shows(shape.Node)
                && shape.Check(scale * root.PixelsPerUnit, drawn.IsMoving) && scope.Alpha > 0;
            if (isShown && shape.IsDirty)
            {
                shape.BuildNow();
                drawn.IsStale = true;
            }

            if (drawn.IsStale)
                (drawn.Low, drawn.High) = UiScope.BoundsOn(drawn.ToCanvas, shape.Mesh.Bounds);

            var isInside = drawn.Low.X < scope.High.X && drawn.Low.Y < scope.High.Y
                && drawn.High.X > scope.Low.X && drawn.High.Y > scope.Low.Y;
            var count = isShown && isInside ? shape.Mesh.Vertices.Count : 0;
            hasChanged |= count != drawn.Count;
            drawn.Count = count;
            if (count == 0)
            {
                drawn.First = -1;
                continue;
            }

            var first = _vertices.Count;
            var target = _vertices.Add(count);
            if (drawn.IsStale || drawn.First != first || drawn.Alpha != scope.Alpha || drawn.MaskStamp != scope.MaskStamp)
            {
                Write(shape, scope, target);
                (drawn.First, drawn.Alpha, drawn.MaskStamp, drawn.IsStale) = (first, scope.Alpha, scope.MaskStamp, false);
                hasChanged = true;
            }
        }

        if (hasChanged || _vertices.Count != countBefore)
        {
            BuildBatches(scopes, root);
            Stamp++;
        }
    }

    /// <summary>Follows the shape's node. True when it stands elsewhere than it was drawn.</summary>
    private static bool Move(UiShape shape, Canvas root, bool isGridNew)
    {
        ref var drawn = ref shape.Drawn;
        var stamp = shape.Node.PoseStamp;
        if (stamp == drawn.PoseStamp && !drawn.IsMoving && !isGridNew)
            return false;

        // The camera may carry the whole canvas along, with all in it at rest.
        drawn.PoseStamp = stamp;
        var pose = shape.Node.Matrix * root.FromWorld;
        var hasMoved = !IsAlike(pose, drawn.Pose);
        if (!hasMoved && !drawn.IsMoving && !isGridNew)
            return false;

        // Sharp lines on whole pixels would jump from one to the next, so they wait until it rests.
        drawn.IsMoving = hasMoved && shape.KeepsToPixels && drawn.First >= 0;
        drawn.Pose = pose;
        drawn.ToCanvas = shape.KeepsToPixels && !drawn.IsMoving ? root.OnWholePixels(pose) : pose;
        return true;
    }

    private static bool IsAlike(in Matrix4x4 a, in Matrix4x4 b)
    {
        var turned = Vector4.Abs(a.X - b.X) + Vector4.Abs(a.Y - b.Y) + Vector4.Abs(a.Z - b.Z);
        var moved = Vector4.Abs(a.W - b.W);
        return moved.X + moved.Y + moved.Z < 0.01f && turned.X + turned.Y + turned.Z < 1e-4f;
    }

    private static float UnitsOf(in Matrix4x4 matrix) => new Vector2(matrix.M11, matrix.M12).Length();

    private void Write(UiShape shape, in UiScope scope, Span<Vertex> target)
    {
        CollectionsMarshal.AsSpan(shape.Mesh.Vertices).CopyTo(target);
        if (IsPlain(shape))
        {
            foreach (ref var vertex in target)
                vertex.Uv = GlyphAtlas.White;
        }

        var toCanvas = shape.Drawn.ToCanvas;
        foreach (ref var vertex in target)
            vertex.Position = Vector3.Transform(vertex.Position, toCanvas);

        if (scope.Alpha < 1 || shape.Tint != Color.White)
        {
            var tint = Vertex.Pack(shape.Tint with { A = shape.Tint.A * scope.Alpha });
            foreach (ref var vertex in target)
                vertex.Color = Multiply(vertex.Color, tint);
        }

        if (scope.MaskTexture is not null)
        {
            foreach (ref var vertex in target)
                vertex.Uv2 = Vector2.Transform(new Vector2(vertex.Position.X, vertex.Position.Y), scope.ToMask);
        }
    }

    private static uint Multiply(uint color, uint by)
    {
        var product = 0u;
        for (var shift = 0; shift < 32; shift += 8)
            product |= ((color >> shift & 255) * (by >> shift & 255) + 127) / 255 << shift;

        return product;
    }

    private void BuildBatches(ReadOnlySpan<UiScope> scopes, Canvas root)
    {
        var countBefore = _batches.Count;
        _batches.Count = 0;
        foreach (var shape in _shapes)
        {
            if (shape.Drawn.Count == 0)
                continue;

            ref readonly var scope = ref scopes[shape.Drawn.Scope];
            var batch = new UiBatch
            {
                Material = shape.Material,
                Texture = IsPlain(shape) ? GlyphAtlas.Texture : shape.Texture,
                Mask = scope.MaskTexture,
                MaskArea = scope.MaskArea,
                Clip = scope.IsCut ? root.ToPixels(scope.Low, scope.High) : default,
                First = shape.Drawn.First,
                Count = shape.Drawn.Count,
            };

            if (scope.IsCut && (batch.Clip.Width <= 0 || batch.Clip.Height <= 0))
                continue;

            if (_batches.Count > 0 && batch.Continues(_batches[_batches.Count - 1]))
                _batches[_batches.Count - 1].Count += batch.Count;
            else
                _batches.Add() = batch;
        }

        _batches.ForgetUpTo(countBefore);
    }

    /// <summary>Without a picture of any kind: the white spot in the glyph atlas colours it, so it shares a batch with texts.</summary>
    private static bool IsPlain(UiShape shape) => shape.Texture is null && shape.Material is null;
}
