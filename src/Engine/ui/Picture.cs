namespace Engine;

/// <summary>
/// Plain: stretched over the rectangle. Bordered: corners keep their size, edges are stretched along. Tiled: repeated.
/// Filled: a part of the plain one.
/// </summary>
public enum PictureKind { Plain, Bordered, Tiled, Filled }

/// <summary>Along an axis, or turning about a corner, the middle of an edge or the middle.</summary>
public enum FillKind { Horizontal, Vertical, Quarter, Half, Circle }

/// <summary>Shows a sprite, its material's main texture, or a plain rectangle.</summary>
public class Picture : UiShape
{
    private const float UnitsPerMetre = 100; // a sprite with 100 pixels per metre is as large as its pixels
    private const int MostTiles = 4096;

    // Of a square, clockwise from the lower left, and the lowest angle at which a hand there or on the edge before it turns.
    private static readonly Vector2[] Corners = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];
    private static readonly float[] Turns = [0, -90, 180, 90];

    private Sprite? _sprite;
    private float _fill = 1;
    private (PictureKind, FillKind, int, bool, bool, int) _seen;

    public PictureKind Kind;
    public FillKind FillKind;

    /// <summary>
    /// Horizontal: left, right. Vertical: bottom, top. Quarter: lower left, then clockwise. Half: bottom, then
    /// clockwise. Circle: bottom, right, top, left.
    /// </summary>
    public int FillOrigin;
    public bool Clockwise = true, KeepAspect;

    /// <summary>
    /// Drawn from the glyph atlas, in one batch with texts and its like. For pictures of up to 128 pixels that never
    /// change and show at half their size or more.
    /// </summary>
    public bool InAtlas;

    [Stored]
    public Sprite? Sprite
    {
        get => _sprite;
        set
        {
            if (value == _sprite || IsDestroyed)
                return;

            _sprite = value;
            MarkDirty();
        }
    }

    /// <summary>The share that shows when the kind is Filled.</summary>
    [Stored]
    public float Fill
    {
        get => _fill;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (value == _fill || float.IsNaN(value) || IsDestroyed)
                return;

            _fill = value;
            MarkDirty();
        }
    }

    /// <summary>Shown in place of the picture's own, as a control's state asks for.</summary>
    internal Sprite? StateSprite
    {
        get;
        set
        {
            if (value == field)
                return;

            field = value;
            MarkDirty();
        }
    }

    internal override Texture? Texture => IsInAtlas ? GlyphAtlas.Texture : Shown?.Texture;

    private bool IsInAtlas => InAtlas && Shown is { } sprite && GlyphAtlas.Takes(sprite.Texture);

    private Sprite? Shown => StateSprite ?? _sprite;

    /// <summary>Makes the rectangle as large as the sprite.</summary>
    public void SetNativeSize()
    {
        if (!_sprite.Exists() || Node.Get<UiRect>() is not { } rect)
            return;

        rect.SetWidth(NativeSize(_sprite).X);
        rect.SetHeight(NativeSize(_sprite).Y);
    }

    internal override bool Check(float pixelsPerUnit, bool isMoving)
    {
        var now = (Kind, FillKind, FillOrigin, Clockwise, KeepAspect, InAtlas ? GlyphAtlas.Generation : -1);
        if (now != _seen)
        {
            _seen = now;
            MarkDirty();
        }

        // What was destroyed must not be drawn: its place on the graphics card may have gone to another.
        return Shown is null || (Shown.Exists() && Shown.Texture.Exists());
    }

    protected override void Build(UiMesh mesh)
    {
        var area = Area;
        var low = new Vector2(area.X, area.Y);
        var size = new Vector2(area.Width, area.Height);
        if (size.X <= 0 || size.Y <= 0)
            return;

        var sprite = Shown;
        if (KeepAspect && sprite is not null && Kind is PictureKind.Plain or PictureKind.Filled)
        {
            var native = NativeSize(sprite);
            var kept = native * Math.Min(size.X / native.X, size.Y / native.Y);
            low += (size - kept) * Node.Get<UiRect>()!.Pivot;
            size = kept;
        }

        var whole = sprite?.Coordinates ?? new Vector4(0, 0, 1, 1);
        var (uvLow, uvHigh) = (new Vector2(whole.X, whole.Y), new Vector2(whole.Z, whole.W));
        if (IsInAtlas)
        {
            var copy = GlyphAtlas.Get(sprite!.Texture);
            var (from, to) = (new Vector2(copy.X, copy.Y), new Vector2(copy.Z, copy.W));
            (uvLow, uvHigh) = (Vector2.Lerp(from, to, uvLow), Vector2.Lerp(from, to, uvHigh));
        }

        var color = Vertex.Pack(Color);
        switch (Kind)
        {
            case PictureKind.Bordered when sprite is not null && sprite.Border != Vector4.Zero:
                AddBordered(mesh, sprite, low, low + size, uvLow, uvHigh, color);
                break;
            case PictureKind.Tiled when sprite is not null:
                AddTiles(mesh, NativeSize(sprite), low, low + size, uvLow, uvHigh, color);
                break;
            case PictureKind.Filled:
                AddFilled(mesh, low, size, uvLow, uvHigh - uvLow, color);
                break;
            default:
                mesh.AddQuad(low, low + size, uvLow, uvHigh, color);
                break;
        }
    }

    private static float UnitsPerPixel(Sprite sprite) => UnitsPerMetre / sprite.PixelsPerUnit;

    private static Vector2 NativeSize(Sprite sprite) =>
        new Vector2(sprite.Area.Width, sprite.Area.Height) * UnitsPerPixel(sprite);

    private static void AddBordered(UiMesh mesh, Sprite sprite, Vector2 low, Vector2 high, Vector2 uvLow, Vector2 uvHigh, uint color)
    {
        // Borders that do not fit share the room.
        var border = sprite.Border * UnitsPerPixel(sprite);
        var together = new Vector2(border.X + border.Z, border.Y + border.W);
        var room = Vector2.Min(Vector2.One, (high - low) / Vector2.Max(together, new Vector2(1e-6f)));
        border *= new Vector4(room, room.X, room.Y);

        var perPixel = (uvHigh - uvLow) / new Vector2(sprite.Area.Width, sprite.Area.Height);
        ReadOnlySpan<Vector2> places = [low, low + new Vector2(border.X, border.Y), high - new Vector2(border.Z, border.W), high];
        ReadOnlySpan<Vector2> coordinates =
        [
            uvLow, uvLow + new Vector2(sprite.Border.X, sprite.Border.Y) * perPixel,
            uvHigh - new Vector2(sprite.Border.Z, sprite.Border.W) * perPixel, uvHigh,
        ];
        for (var x = 0; x < 3; x++)
        {
            for (var y = 0; y < 3; y++)
            {
                var (from, to) = (new Vector2(places[x].X, places[y].Y), new Vector2(places[x + 1].X, places[y + 1].Y));
                if (to.X - from.X <= 0 || to.Y - from.Y <= 0)
                    continue;

                mesh.AddQuad(
                    from, to,
                    new Vector2(coordinates[x].X, coordinates[y].Y), new Vector2(coordinates[x + 1].X, coordinates[y + 1].Y), color);
            }
        }
    }

    private static void AddTiles(UiMesh mesh, Vector2 tile, Vector2 low, Vector2 high, Vector2 uvLow, Vector2 uvHigh, uint color)
    {
        var count = (high - low) / tile;
        if (!(count.X * count.Y <= MostTiles))
        {
            mesh.AddQuad(low, high, uvLow, uvHigh, color);
            return;
        }

        for (var y = low.Y; y < high.Y; y += tile.Y)
        {
            for (var x = low.X; x < high.X; x += tile.X)
            {
                // The last ones are cut.
                var from = new Vector2(x, y);
                var to = Vector2.Min(from + tile, high);
                mesh.AddQuad(from, to, uvLow, uvLow + (uvHigh - uvLow) * (to - from) / tile, color);
            }
        }
    }

    private void AddFilled(UiMesh mesh, Vector2 low, Vector2 size, Vector2 uvLow, Vector2 uvSize, uint color)
    {
        if (_fill <= 0)
            return;

        if (FillKind > FillKind.Vertical && _fill < 1)
        {
            AddFan(mesh, low, size, uvLow, uvSize, color);
            return;
        }

        var (from, to) = (Vector2.Zero, Vector2.One);
        var axis = FillKind == FillKind.Vertical ? 1 : 0;
        if (FillOrigin == 0)
            to[axis] = _fill;
        else
            from[axis] = 1 - _fill;

        mesh.AddQuad(low + size * from, low + size * to, uvLow + uvSize * from, uvLow + uvSize * to, color);
    }

    /// <summary>The part of the picture, seen as a square, that a turning hand has passed.</summary>
    private void AddFan(UiMesh mesh, Vector2 low, Vector2 size, Vector2 uvLow, Vector2 uvSize, uint color)
    {
        var origin = FillOrigin & 3;
        var (center, start, span) = FillKind switch
        {
            FillKind.Quarter => (Corners[origin], Turns[origin], 90f),
            FillKind.Half => ((Corners[origin] + Corners[origin + 3 & 3]) / 2, Turns[origin], 180f),
            _ => (new Vector2(0.5f), origin * 90f - 90, 360f),
        };

        // A hand that turns clockwise begins at the other end.
        var direction = Clockwise ? -1 : 1;
        if (Clockwise && FillKind != FillKind.Circle)
            start += span;

        span *= _fill;
        var last = OnEdge(center, start);
        for (var turned = 0f; turned < span;)
        {
            turned = Math.Min(span, NextCorner(center, start, direction, turned));
            var next = OnEdge(center, start + direction * turned);
            mesh.Vertices.Add(At(center));
            mesh.Vertices.Add(At(last));
            mesh.Vertices.Add(At(next));
            last = next;
        }

        Vertex At(Vector2 place) =>
            new() { Position = new Vector3(low + size * place, 0), Uv = uvLow + uvSize * place, Color = color };
    }

    /// <summary>How far the hand has turned when it meets the next corner of the square.</summary>
    private static float NextCorner(Vector2 center, float start, int direction, float turned)
    {
        var next = 360f;
        foreach (var corner in Corners)
        {
            if (corner == center)
                continue;

            var angle = MathF.Atan2(corner.Y - center.Y, corner.X - center.X) * 180 / MathF.PI;
            var turn = (angle - start) * direction % 360;
            if (turn < 0)
                turn += 360;

            if (turn > turned + 0.01f)
                next = Math.Min(next, turn);
        }

        return next;
    }

    /// <summary>Where the hand meets the border of the square.</summary>
    private static Vector2 OnEdge(Vector2 center, float degrees)
    {
        var (y, x) = MathF.SinCos(degrees * MathF.PI / 180);
        var way = new Vector2(x, y);
        var length = 2f;
        for (var axis = 0; axis < 2; axis++)
        {
            if (MathF.Abs(way[axis]) > 1e-5f)
                length = Math.Min(length, ((way[axis] > 0 ? 1 : 0) - center[axis]) / way[axis]);
        }

        return center + way * length;
    }
}
