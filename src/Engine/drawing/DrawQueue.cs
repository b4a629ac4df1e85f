namespace Engine;

/// <summary>
/// What one camera sees, in drawing order: opaque things by program, texture and mesh, since changes cost time;
/// then what shows through, by its order and from far to near.
/// </summary>
internal sealed class DrawQueue(RenderListBuilder list, ItemWriter writer)
{
    private const ulong ShowsThrough = 1ul << 63;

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
        for (var i = 0; i < _count; i++)
        {
            var drawable = _drawables[i];
            if (!writer.Begin(new(drawable.Surface!, drawable.BonesPerVertex, drawable), out var item))
                continue;

            item.Mesh = drawable.MeshHandle;
            drawable.Write(list, in view, ref item);
            writer.End(in item);
        }

        Array.Clear(_drawables, 0, _count);
        _count = 0;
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
