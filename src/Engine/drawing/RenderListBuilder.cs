namespace Engine;

/// <summary>Fills a render list whose arrays grow as needed and are used again in each frame.</summary>
internal sealed class RenderListBuilder
{
    /// <summary>The matrix that changes nothing.</summary>
    public const int Identity = 0;

    public RenderListBuilder() => Clear();

    public RenderList List { get; } = new();
    public int ItemCount { get; private set; }
    public int TriangleCount { get; private set; }
    public int MatrixCount { get; private set; }
    public int UniformCount { get; private set; }

    public bool IsPassEmpty => List.Passes[List.PassCount - 1].ItemCount == 0;
    public ref DrawItem LastItem => ref List.Items[ItemCount - 1];

    public void Clear()
    {
        List.PassCount = ItemCount = TriangleCount = MatrixCount = UniformCount = 0;
        AddMatrices(1)[Identity] = Matrix4x4.Identity;
    }

    /// <summary>Begins a pass; the items that follow belong to it.</summary>
    public void AddPass(in Pass pass)
    {
        Grow(ref List.Passes, List.PassCount + 1);
        ref var added = ref List.Passes[List.PassCount++];
        added = pass;
        added.FirstItem = ItemCount;
        added.ItemCount = 0;
    }

    public void AddItem(in DrawItem item)
    {
        Grow(ref List.Items, ItemCount + 1);
        List.Items[ItemCount++] = item;
        List.Passes[List.PassCount - 1].ItemCount++;
    }

    public void AddUniform(int property, Vector4 value)
    {
        Grow(ref List.Uniforms, UniformCount + 1);
        List.Uniforms[UniformCount++] = new() { Property = property, Value = value };
    }

    public void AddTexture(int property, int texture)
    {
        Grow(ref List.Uniforms, UniformCount + 1);
        List.Uniforms[UniformCount++] = new() { Property = property, Texture = texture };
    }

    /// <summary>Room for matrices, to be filled at once.</summary>
    public Span<Matrix4x4> AddMatrices(int count)
    {
        Grow(ref List.Matrices, MatrixCount + count);
        MatrixCount += count;
        return List.Matrices.AsSpan(MatrixCount - count, count);
    }

    /// <summary>Room for corners of plain triangles, to be filled at once.</summary>
    public Span<Vertex> AddTriangles(int corners)
    {
        Grow(ref List.Triangles, TriangleCount + corners);
        TriangleCount += corners;
        return List.Triangles.AsSpan(TriangleCount - corners, corners);
    }

    /// <summary>Takes back uniforms of an item that is not drawn after all.</summary>
    public void DropUniforms(int from) => UniformCount = from;

    private static void Grow<T>(ref T[] array, int needed)
    {
        if (needed > array.Length)
            Array.Resize(ref array, Math.Max(needed, Math.Max(64, array.Length * 2)));
    }
}
