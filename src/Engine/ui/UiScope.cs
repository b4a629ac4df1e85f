namespace Engine;

/// <summary>What the groups and masks above an element make of it. Places are those of the root canvas.</summary>
internal struct UiScope
{
    /// <summary>The scope around this one, always an earlier one; -1 for that of a root.</summary>
    public int Around;
    public Canvas Root;
    public UiGroup? Group;
    public Component? Mask; // AreaMask or PictureMask

    // Worked out in each frame.

    public float Alpha;

    /// <summary>Nothing outside shows. A mask has narrowed the area when it is cut, else it is the screen's.</summary>
    public Vector2 Low, High;
    public bool IsCut;

    /// <summary>The picture of the innermost mask that has one, and its low and high corner in the texture.</summary>
    public Texture? MaskTexture;
    public Vector4 MaskArea;

    /// <summary>From the canvas to the texture coordinates of that picture.</summary>
    public Matrix4x4 ToMask;
    public int MaskStamp;

    /// <summary>Brings the scope up to date; the one around it is. True when clips or masks have changed.</summary>
    public bool Update(ReadOnlySpan<UiScope> all)
    {
        var before = (Low, High, IsCut, MaskStamp);
        if (Around >= 0)
        {
            ref readonly var around = ref all[Around];
            Alpha = around.Alpha;
            (Low, High, IsCut) = (around.Low, around.High, around.IsCut);
            (MaskTexture, MaskArea, ToMask, MaskStamp) = (around.MaskTexture, around.MaskArea, around.ToMask, around.MaskStamp);
        }
        else
        {
            var screen = UiRect.On(Root.Node).Area;
            Alpha = 1;
            Low = new Vector2(screen.X, screen.Y);
            High = Low + new Vector2(screen.Width, screen.Height);
        }

        if (Group is not null)
            Alpha *= Math.Clamp(Group.Alpha, 0, 1);

        if (Mask is not null)
            Cut(Mask);

        return before != (Low, High, IsCut, MaskStamp);
    }

    public readonly bool Shows(Vector2 point) =>
        point.X >= Low.X && point.Y >= Low.Y && point.X < High.X && point.Y < High.Y;

    private void Cut(Component mask)
    {
        var area = UiRect.On(mask.Node).Area;
        var toCanvas = mask.Node.Matrix * Root.FromWorld;
        var bounds = BoundsOn(toCanvas, area);
        Low = Vector2.Max(Low, bounds.Low);
        High = Vector2.Min(High, bounds.High);
        IsCut = true;

        if (mask is not PictureMask pictureMask || mask.Node.Get<Picture>()?.Sprite.OrNull() is not { } sprite)
            return;

        // A rectangle turned to its edge shows nothing anyway.
        Matrix4x4.Invert(toCanvas, out var toNode);
        MaskTexture = sprite.Texture;
        MaskArea = sprite.Coordinates;
        var size = new Vector2(Math.Max(area.Width, 1e-6f), Math.Max(area.Height, 1e-6f));
        var perUnit = new Vector2(MaskArea.Z - MaskArea.X, MaskArea.W - MaskArea.Y) / size;
        var start = new Vector2(MaskArea.X, MaskArea.Y) - new Vector2(area.X, area.Y) * perUnit;
        ToMask = toNode * Matrix4x4.CreateScale(perUnit.X, perUnit.Y, 0) * Matrix4x4.CreateTranslation(start.X, start.Y, 0);

        pictureMask.Look(MaskTexture, MaskArea, ToMask);
        MaskStamp = pictureMask.Stamp;
    }

    /// <summary>The smallest upright rectangle around an area that was moved.</summary>
    public static (Vector2 Low, Vector2 High) BoundsOn(in Matrix4x4 matrix, Rect area)
    {
        var a = Vector2.Transform(new Vector2(area.X, area.Y), matrix);
        var b = Vector2.Transform(new Vector2(area.X + area.Width, area.Y), matrix);
        var c = Vector2.Transform(new Vector2(area.X, area.Y + area.Height), matrix);
        var d = Vector2.Transform(new Vector2(area.X + area.Width, area.Y + area.Height), matrix);
        return (Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d)), Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d)));
    }
}
