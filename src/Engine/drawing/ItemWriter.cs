using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Appends items to a render list, and joins what can be drawn in one go.</summary>
internal sealed class ItemWriter(RenderListBuilder list, Lighting lighting)
{
    private int _uniform, _uniformCount;
    private ItemLook _look; // that these uniforms are of
    private int _changes;

    /// <summary>Begins a new list.</summary>
    public void Clear()
    {
        list.Clear();
        _look = default;
        _uniform = _uniformCount = 0;
    }

    /// <summary>
    /// An item with this look, still without triangles; its matrix changes nothing.
    /// False when there is nothing to draw with: no program, or a texture that was destroyed.
    /// </summary>
    public bool Begin(in ItemLook look, out DrawItem item)
    {
        item = default;
        var program = look.Program;
        if (program == 0 || !AddUniforms(in look))
            return false;

        var shader = look.Material.Shader;
        item = new()
        {
            Program = program,
            Matrix = RenderListBuilder.Identity,
            MatrixCount = 1,
            Uniform = _uniform,
            UniformCount = _uniformCount,
            Blend = shader.Blend,
            DepthTest = shader.DepthTest,
            DepthWrite = shader.DepthWrite,
            Cull = shader.Cull,
        };
        return true;
    }

    public void End(in DrawItem item)
    {
        if (item.Count > 0 && !Joins(in item))
            list.AddItem(in item);
    }

    // Plain triangles that follow the last ones and look the same are one item.
    private bool Joins(in DrawItem item)
    {
        if (item.Mesh != 0 || list.IsPassEmpty)
            return false;

        ref var last = ref list.LastItem;
        var alike = last with { First = item.First, Count = item.Count };
        if (last.First + last.Count != item.First || !Bytes(in alike).SequenceEqual(Bytes(in item)))
            return false;

        last.Count += item.Count;
        return true;
    }

    private bool AddUniforms(in ItemLook look)
    {
        var isSame = look with { Drawable = null } == _look with { Drawable = null }
            && look.Material.Changes == _changes
            && lighting.IsSame(look.Drawable, _look.Drawable, look.Material.Shader.Needs);
        if (isSame)
            return true;

        var first = list.UniformCount;
        if (!look.Material.AddUniforms(list, in look))
        {
            list.DropUniforms(first);
            return false;
        }

        lighting.AddUniforms(list, look.Material.Shader.Needs, look.Drawable);

        // Every unit has a material of its own, yet most of them are equal.
        var count = list.UniformCount - first;
        var uniforms = list.List.Uniforms;
        if (count == _uniformCount && MemoryMarshal.AsBytes(uniforms.AsSpan(first, count))
                .SequenceEqual(MemoryMarshal.AsBytes(uniforms.AsSpan(_uniform, count))))
            list.DropUniforms(first);
        else
            (_uniform, _uniformCount) = (first, count);
        (_look, _changes) = (look, look.Material.Changes);
        return true;
    }

    private static ReadOnlySpan<byte> Bytes(in DrawItem item) => MemoryMarshal.AsBytes(new ReadOnlySpan<DrawItem>(in item));
}
