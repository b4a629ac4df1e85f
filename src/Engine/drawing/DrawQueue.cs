namespace Engine;

/// <summary>
/// What one camera sees, in drawing order: opaque things by program, texture and mesh, since changes cost time;
/// then what shows through, by its order and from far to near.
/// </summary>
internal sealed class DrawQueue(RenderListBuilder list, ItemWriter writer)
{
    private const ulong ShowsThrough = 1ul << 63;

    /// <summary>So many copies of a small mesh are drawn in one go.</summary>
    private const int Crowd = 12;

    private ulong[] _keys = new ulong[64];
    private Drawable[] _drawables = new Drawable[64];
    private int _count;

    public void Add(Drawable drawable, in Viewpoint view)
    {
        if (!drawable.Surface.Exists())
            return;

        if (_count == _keys.Length)
        {
            Array.Resize(ref _keys, _count * 2);
            Array.Resize(ref _drawables, _count * 2);
        }

        _keys[_count] = KeyOf(drawable, drawable.Surface, in view);
        _drawables[_count++] = drawable;
    }

    /// <summary>Writes and forgets all that was added.</summary>
    public void Write(in Viewpoint view)
    {
        Array.Sort(_keys, _drawables, 0, _count);
        for (int first = 0, end; first < _count; first = end)
        {
            // Opaque things with one key have one mesh.
            for (end = first + 1; end < _count && _keys[end] == _keys[first];)
                end++;

            var isCrowd = end - first >= Crowd && _keys[first] < ShowsThrough;
            foreach (var drawable in _drawables.AsSpan(first..end))
                Write(drawable, isCrowd && LooseMesh.Suits(drawable), in view);
        }

        Array.Clear(_drawables, 0, _count);
        _count = 0;
    }

    private void Write(Drawable drawable, bool isLoose, in Viewpoint view)
    {
        if (!writer.Begin(new(drawable.Surface!, isLoose ? 0 : drawable.BonesPerVertex, drawable), out var item))
            return;

        if (isLoose)
        {
            LooseMesh.Write(drawable, list, ref item);
        }
        else
        {
            item.Mesh = drawable.MeshHandle;
            drawable.Write(list, in view, ref item);
        }

        writer.End(in item);
    }

    private static ulong KeyOf(Drawable drawable, Material look, in Viewpoint view)
    {
        if (look.Shader.Blend == Blend.None)
        {
            const int bits = 20;
            const uint part = (1 << bits) - 1;
            var texture = look.MainTexture?.Handle ?? 0;
            return (ulong)(look.Program(drawable.BonesPerVertex) & part) << (2 * bits)
                | (ulong)(texture & part) << bits | (uint)drawable.MeshHandle & part;
        }

        // The bits of a positive float sort as the number does.
        var near = int.MaxValue - BitConverter.SingleToInt32Bits(MathF.Max(view.DepthOf(drawable.Bounds.Center), 0));
        return ShowsThrough | (ulong)(drawable.Order - (long)int.MinValue) << 31 | (uint)near;
    }
}
