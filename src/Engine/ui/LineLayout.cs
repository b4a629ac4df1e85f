/*
 * Computes the sizes and places of children in a row or column. Measure reports what they want
 * together, and Arrange later divides the real room, one axis per call. Both ask Layouts.Measure
 * for each cell, which remembers its answer until the element is marked, so asking again is cheap.
 */
namespace Engine;

/// <summary>
/// One child beside or below the other. All get their minimum, then their preferred size, and share what is left by
/// how flexible they are.
/// </summary>
public abstract class LineLayout : Layout
{
    /// <summary>Along which the children follow each other.</summary>
    private protected abstract int MainAxis { get; }

    internal override LayoutSize Measure(int axis)
    {
        float min = 0, preferred = 0, flexible = 0;
        foreach (var cell in Cells)
        {
            var size = Layouts.Measure(cell, axis);
            // Along the line sizes add up, across it the largest counts: 50 and 30 with a spacing
            // of 10 want 90 along and 50 across.
            if (axis == MainAxis)
            {
                min += size.Min;
                preferred += size.Preferred;
                flexible += size.Flexible;
            }
            else
            {
                min = Math.Max(min, size.Min);
                preferred = Math.Max(preferred, size.Preferred);
                flexible = Math.Max(flexible, size.Flexible);
            }
        }

        var around = PaddingOf(axis) + (axis == MainAxis ? Gaps(axis) : 0);
        return new LayoutSize(min + around, preferred + around, flexible);
    }

    internal override void Arrange(int axis)
    {
        var room = Rect.Size[axis] - PaddingOf(axis);
        if (axis == MainAxis)
            ArrangeInLine(axis, room - Gaps(axis));
        else
            ArrangeAcross(axis, room);
    }

    private void ArrangeInLine(int axis, float room)
    {
        float min = 0, preferred = 0, flexible = 0;
        foreach (var cell in Cells)
        {
            var size = Layouts.Measure(cell, axis);
            min += size.Min;
            preferred += size.Preferred;
            flexible += size.Flexible;
        }

        // 0 leaves all at their minimum, even if that overflows, and 1 gives the preferred size.
        // Minimum 40, preferred 100 and room 70 give 0.5. Equal sums take 1 and avoid dividing by
        // zero.
        var growth = preferred > min ? Math.Clamp((room - min) / (preferred - min), 0, 1) : 1;
        var rest = Math.Max(0, room - preferred);
        // Flexible cells use up the rest, so alignment has something to shift only without them.
        var at = StartWith(axis, flexible > 0 ? 0 : rest);
        foreach (var cell in Cells)
        {
            var size = Layouts.Measure(cell, axis);
            var length = size.Min + (size.Preferred - size.Min) * growth;
            // A rest of 30 with flexibilities 1 and 2 gives 10 and 20.
            if (flexible > 0)
                length += rest * size.Flexible / flexible;

            cell.SetFromLayout(axis, at, length);
            at += length + Spacing[axis];
        }
    }

    private void ArrangeAcross(int axis, float room)
    {
        foreach (var cell in Cells)
        {
            var size = Layouts.Measure(cell, axis);
            // Any flexibility above zero fills the whole room here; its amount does not matter.
            var length = size.Flexible > 0 ? room : Math.Min(size.Preferred, room);
            // The minimum comes last and wins over the room; StartWith then treats the negative
            // remainder as zero.
            length = Math.Max(size.Min, length);
            cell.SetFromLayout(axis, StartWith(axis, room - length), length);
        }
    }

    private float Gaps(int axis) => Spacing[axis] * Math.Max(0, Cells.Count - 1);
}

public sealed class RowLayout : LineLayout
{
    private protected override int MainAxis => 0;
}

public sealed class ColumnLayout : LineLayout
{
    private protected override int MainAxis => 1;
}
