/*
 * Sets up a world for the drawing tests and gives short ways to fill it, run frames and read what
 * was drawn. Make a TestDrawing first, add things with the static helpers, call Frame, then read
 * the list or the items. The list is that of the latest draw, so read it before the next frame.
 * The mesh and the shaders are static and shared by tests, so leave them unchanged.
 */
namespace Engine.Tests;

/// <summary>A world with a camera at the origin that looks along z, and what the graphics card was told in the last frame.</summary>
internal sealed class TestDrawing : IDisposable
{
    public static readonly int Paint = Shader.Id("_Color");

    /// <summary>
    /// Made before the constructor's body runs, so the world is there when the camera's node is
    /// created.
    /// </summary>
    private readonly TestWorld _world = new();

    public TestDrawing()
    {
        Camera = new Node("Camera").Add<Camera>();
        Camera.IsMain = true;
        // With 90 degrees the view reaches as far up and down as it is deep, which keeps the
        // tests' numbers simple: 5 m up at 5 m.
        Camera.FieldOfView = 90;
    }

    public Camera Camera { get; }
    public bool IsHidden { set => _world.Front.IsHidden = value; }
    public RecordingGpu Gpu => _world.Front.Gpu;
    /// <summary>
    /// There is no list until something has been drawn, so call Frame or draw at once before
    /// reading it.
    /// </summary>
    public RenderList List => Gpu.Last!;

    /// <summary>Of the first pass: the camera's.</summary>
    public ReadOnlySpan<DrawItem> Items => List.Items.AsSpan(List.Passes[0].FirstItem, List.Passes[0].ItemCount);

    public static Mesh Triangle { get; } = MakeTriangle();

    /// <summary>
    /// The body names lit( and fogged(, and items with this shader carry the light and fog uniforms
    /// that LookTests reads.
    /// </summary>
    public static Shader Solid { get; } = Shader.FromSource("Solid",
        "// property: _MainTex texture white\n// property: _Color color 1 1 1 1\n// keyword: WET\nlit( fogged(");

    public static Shader Glass { get; } = Shader.FromSource("Glass", "// property: _Color color 1 1 1 1\n// blend: alpha");

    public void Frame(int count = 1, float seconds = Clock.StepLength) => _world.Frame(count, seconds);

    public void ExpectError(string part) => _world.ExpectError(part);

    public static MeshDrawable Add(Vector3 place, Material look)
    {
        var drawable = new Node("Thing") { Position = place }.Add<MeshDrawable>();
        (drawable.Mesh, drawable.Shared) = (Triangle, look);
        return drawable;
    }

    /// <summary>
    /// The red doubles as a label: Reds gives it back, so a test can tell which thing stands where.
    /// </summary>
    public static Material Painted(Shader shader, float red)
    {
        var material = new Material(shader);
        material.Set(Paint, new Color(red, 0, 0));
        return material;
    }

    /// <summary>The red of each item's "_Color", in drawing order.</summary>
    public float[] Reds()
    {
        var reds = new List<float>();
        foreach (ref readonly var item in Items)
            reds.Add(Value(item, "_Color").X);
        return [.. reds];
    }

    public Vector4 Value(in DrawItem item, string property)
    {
        // An item owns only a stretch of the list's uniforms, and items with equal values may
        // share one. A missing property throws, so that a misspelt name cannot pass as zero.
        foreach (ref readonly var uniform in List.Uniforms.AsSpan(item.Uniform, item.UniformCount))
            if (uniform.Property == Shader.Id(property))
                return uniform.Value;
        throw new ArgumentException($"The item has no {property}");
    }

    public void Dispose() => _world.Dispose();

    private static Mesh MakeTriangle()
    {
        var mesh = new Mesh { Name = "Triangle" };
        // 2 m wide and high, flat at z 0, with its corners clockwise as seen by a camera that
        // looks along z.
        mesh.Set([new() { Position = new(-1, -1, 0) }, new() { Position = new(0, 1, 0) }, new() { Position = new(1, -1, 0) }], [0, 1, 2]);
        return mesh;
    }
}
