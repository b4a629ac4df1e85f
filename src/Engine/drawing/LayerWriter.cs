/*
 * Copies a layer's corners into the shared triangle list once, then makes each batch an item that
 * points into that copy; ItemWriter leaves out what has nothing to draw with and joins neighbours
 * that look alike.
 */
namespace Engine;

/// <summary>Turns the triangles of the interface into items.</summary>
internal sealed class LayerWriter(RenderListBuilder list, ItemWriter writer)
{
    private static Material Plain => field ??= new(Shader.Interface);

    public void Write(UiLayer layer)
    {
        var firstCorner = list.TriangleCount;
        layer.Vertices.AsSpan(0, layer.VertexCount).CopyTo(list.AddTriangles(layer.VertexCount));
        var matrix = RenderListBuilder.Identity;
        if (!layer.Matrix.IsIdentity)
        {
            matrix = list.MatrixCount;
            list.AddMatrices(1)[0] = layer.Matrix;
        }

        foreach (ref readonly var batch in layer.Batches.AsSpan(0, layer.BatchCount))
        {
            var look = new ItemLook(batch.Material.OrNull() ?? Plain,
                Picture: batch.Texture?.Handle ?? 0, Mask: batch.Mask?.Handle ?? 0, MaskArea: batch.MaskArea);
            // A texture that is set but has no handle would pass for none, and the batch would
            // show the material's own picture or lose its mask, so it is skipped.
            var isGone = (batch.Texture != null && look.Picture == 0) || (batch.Mask != null && look.Mask == 0);
            if (isGone || !writer.Begin(in look, out var item))
                continue;

            item.First = firstCorner + batch.First;
            item.Count = batch.Count;
            item.Matrix = matrix;
            item.Scissor = batch.Clip;
            writer.End(in item);
        }
    }
}
