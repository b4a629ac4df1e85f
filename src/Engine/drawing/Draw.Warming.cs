namespace Engine;

// Shaders compile, and meshes and textures reach the graphics card, at their first use: in the middle of a fight that
// would be a hitch. Drivers finish a program only when it draws, so each draws one triangle without an area.
public static partial class Draw
{
    /// <summary>Makes all ready that a template or a tree will draw with. Nothing shows.</summary>
    public static void Warm(Node tree)
    {
        var drawables = new List<Drawable>();
        tree.GetAllBelow(drawables, inactive: true);
        if (drawables.Count == 0)
            return;

        Begin(target: 0, clear: null);
        foreach (var drawable in drawables)
        {
            if (drawable.Surface.OrNull() is not { } material)
                continue;

            // Small meshes lose their bones in a crowd.
            AddVariants(material, bones: 0);
            if (drawable.Model.OrNull() is { Handle: not 0 } && drawable.BonesPerVertex > 0)
                AddVariants(material, drawable.BonesPerVertex);
        }

        GpuHandle.Gpu.Draw(List.List);
    }

    // The game switches keywords as it goes, such as the one for a unit's side.
    private static void AddVariants(Material material, int bones)
    {
        AddNothing(new(material, bones));
        foreach (var keyword in material.Shader.Keywords)
        {
            var variant = new Material(material);
            variant.SetKeyword(keyword, on: true);
            AddNothing(new(variant, bones));
        }
    }

    private static void AddNothing(in ItemLook look)
    {
        if (!Writer.Begin(in look, out var item))
            return;

        (item.First, item.Count) = (List.TriangleCount, 3);
        List.AddTriangles(3).Clear();
        Writer.End(in item);
    }
}
