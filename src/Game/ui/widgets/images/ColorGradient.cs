/*
 * Overwrites the vertex colours of a mesh with a vertical blend. Edit passes the vertices on to
 * ModifyVertices, which measures their lowest and highest Y and has Mix pack a colour for each.
 * Enabling, disabling and the colour properties mark the UiShape dirty; writing the colour fields
 * directly does not.
 */
using System.Runtime.InteropServices;

namespace Meridel;

/// <summary>Colours a text or picture from its lower to its upper edge.</summary>
public sealed class ColorGradient : Component, IMeshEdit
{
    public Color topColor = Color.White, bottomColor = Color.Black;

    public Color TopColor { get => topColor; set => Change(ref topColor, value); }

    public Color BottomColor { get => bottomColor; set => Change(ref bottomColor, value); }

    void IMeshEdit.Edit(UiMesh mesh) => ModifyMesh(mesh);

    public void ModifyMesh(UiMesh mesh) => ModifyVertices(mesh.Vertices);

    public void ModifyVertices(List<Vertex> vertices)
    {
        var (low, high) = (float.PositiveInfinity, float.NegativeInfinity);
        foreach (var vertex in vertices)
        {
            low = Math.Min(low, vertex.Position.Y);
            high = Math.Max(high, vertex.Position.Y);
        }

        // The span refers to the list's own storage, so the list must not grow in this loop. With
        // Y from 10 to 30, a vertex at 15 gets 0.25; a flat mesh takes bottomColor instead of
        // dividing by zero.
        foreach (ref var vertex in CollectionsMarshal.AsSpan(vertices))
            vertex.Color = Mix(high > low ? (vertex.Position.Y - low) / (high - low) : 0);
    }

    protected override void OnEnabled() => Node.Get<UiShape>()?.MarkDirty();

    protected override void OnDisabled() => Node.Get<UiShape>()?.MarkDirty();

    private void Change(ref Color color, Color value)
    {
        color = value;
        Node.Get<UiShape>()?.MarkDirty();
    }

    private uint Mix(float share)
    {
        // Red lies in the lowest byte, alpha in the highest.
        return Byte(bottomColor.R, topColor.R) | Byte(bottomColor.G, topColor.G) << 8
            | Byte(bottomColor.B, topColor.B) << 16 | Byte(bottomColor.A, topColor.A) << 24;

        // The clamp keeps a channel out of its neighbour's byte, and 0.5 makes the cast round:
        // 127.5 becomes 128.
        uint Byte(float bottom, float top) => (uint)(Math.Clamp(float.Lerp(bottom, top, share), 0, 1) * 255 + 0.5f);
    }
}
