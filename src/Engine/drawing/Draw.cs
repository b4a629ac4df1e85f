/*
 * Draws a single pass straight away, through a render list and writer of its own. Clear and Quad
 * both go through Show, which opens the pass with Begin, adds at most one item and submits the
 * list. List and Writer are shared by all calls, so each drawing has to start with Begin.
 */
namespace Engine;

/// <summary>Drawing at once, outside the frame's own list.</summary>
public static partial class Draw
{
    private static readonly RenderListBuilder List = new();
    private static readonly ItemWriter Writer = new(List, new());

    /// <summary>Whether the graphics card can draw on textures.</summary>
    public static bool SupportsEffects
    {
        // Tries it out: a small target is borrowed and given back at once.
        get
        {
            var target = RenderTarget.Borrow(16, 16, 0);
            target?.GiveBack();
            return target != null;
        }
    }

    /// <summary>Null = the screen.</summary>
    public static RenderTarget? Target { get; set; }

    /// <summary>Colour and depth.</summary>
    public static void Clear(Color color) => Show(null, color);

    /// <summary>Fills the target, from (0, 0) to (1, 1).</summary>
    public static void Quad(Material material) => Show(material, null);

    private static void Show(Material? material, Color? clear)
    {
        Begin(Target.OrNull()?.Handle ?? 0, clear);
        // Without a material the pass holds no item, and clearing is all it does.
        if (material.Exists() && Writer.Begin(new(material), out var item))
        {
            Engine.Quad.WriteWhole(List, ref item);
            Writer.End(in item);
        }

        GpuHandle.Gpu.Draw(List.List);
    }

    /// <summary>
    /// A null colour keeps both the colour and the depth that the target has.
    /// </summary>
    private static void Begin(int target, Color? clear)
    {
        Writer.Clear();
        List.AddPass(new()
        {
            Target = target,
            ClearColor = clear != null,
            ClearDepth = clear != null,
            Background = clear ?? default,
            View = Viewpoint.Whole.View,
            Projection = Viewpoint.Whole.Projection,
        });
    }
}
