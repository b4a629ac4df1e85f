/*
 * Writes place, size and corner offsets to a UiRect as each preset needs them. Presets that
 * stretch along one axis set offsets there, and place and size on the other; full stretching uses
 * offsets alone. Distances count inwards, so right and top are stored negated.
 */
using static System.MathF;

namespace Meridel;

/// <summary>Places elements by the rules of the anchor presets. Sizes and distances become whole units, places do not.</summary>
public static class AnchorPresetSetRect
{
    public static void SetLeftMiddleRight(UiRect r, float posX, float posY, float width, float hight)
    {
        r.Place = new(posX, posY);
        SetWidthHeight(r, width, hight);
    }

    /// <summary>Reaches from top to bottom.</summary>
    public static void SetStretchLeftCenterRight(UiRect r, float posX, float top, float width, float bottom)
    {
        // Only Y is replaced in both corners; X is left to the place and width below. A top of
        // 20.7 gives -20.
        r.OffsetLow = r.OffsetLow with { Y = Truncate(bottom) };
        r.OffsetHigh = r.OffsetHigh with { Y = -Truncate(top) };
        r.Place = r.Place with { X = posX };
        r.SetWidth(Truncate(width));
    }

    /// <summary>Reaches from left to right.</summary>
    public static void SetStretchBottomMiddleTop(UiRect r, float left, float right, float posY, float hight)
    {
        r.OffsetLow = r.OffsetLow with { X = Truncate(left) };
        r.OffsetHigh = r.OffsetHigh with { X = -Truncate(right) };
        r.Place = r.Place with { Y = posY };
        r.SetHeight(Truncate(hight));
    }

    public static void SetStretchStretch(UiRect r, float left, float bottom, float right, float top)
    {
        // A negative distance reaches outwards: a right of -5.5 is cut to -5 and stored as 5.
        r.OffsetLow = new(Truncate(left), Truncate(bottom));
        r.OffsetHigh = new(-Truncate(right), -Truncate(top));
    }

    public static void SetWidthHight(UiRect r, Vector2 size, Vector2 position) =>
        SetLeftMiddleRight(r, position.X, position.Y, size.X, size.Y);

    public static void SetWidthHeight(UiRect r, float width, float height)
    {
        // Truncate cuts towards zero, so 99.9 becomes 99 and 0.9 becomes 0.
        r.SetWidth(Truncate(width));
        r.SetHeight(Truncate(height));
    }
}
