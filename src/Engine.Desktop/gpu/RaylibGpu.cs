/*
 * Makes, changes, reads and frees what lives on the graphics card, and hands out int handles for
 * it. Each Make method creates the OpenGL objects, wraps them in a GpuObject and stores that
 * through Keep; a result of 0 means failure. Other methods, drawing included, turn a handle back
 * into its object with Get, which gives null for one that is unknown, freed or of another kind.
 * Free unloads the object and lets Keep reuse its number, so callers must forget a freed handle.
 */
using System.Runtime.InteropServices;
using System.Text;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>The graphics card, behind Raylib's thin layer over OpenGL. Main thread only.</summary>
internal sealed unsafe partial class RaylibGpu : IGpu
{
    private readonly List<GpuObject?> _objects = [null]; // by handle; 0 is none
    private readonly Stack<int> _unused = [];

    /// <summary>
    /// Asked on first reading, when a window must be open, and kept from then on.
    /// </summary>
    public string Name => field ??= OpenGl.Text(0x1F01);
    public string Version => field ??= OpenGl.Text(0x1F02);

    /// <summary>Per pixel of each target that cameras draw on, so that its edges are as smooth as the window's.</summary>
    public int Samples { get; set; }

    public int MakeTexture(int width, int height, ReadOnlySpan<byte> rgba, bool mips)
    {
        uint id;
        fixed (byte* pixels = rgba)
            id = Rlgl.LoadTexture(pixels, width, height, PixelFormat.UncompressedR8G8B8A8, 1);
        if (id == 0)
            return 0;

        var texture = new GpuTexture(id, width, height, mips);
        texture.Smooth();
        return Keep(texture);
    }

    public void UpdateTexture(int texture, Rect area, ReadOnlySpan<byte> rgba)
    {
        if (Get<GpuTexture>(texture) is not { } known)
            return;

        // Throws when the area does not fit into the texture.
        var (x, y, width, height) = Pixels(area, known.Width, known.Height);
        // The library gets only a pointer and cannot see where the bytes end.
        if (rgba.Length < width * height * 4)
            throw new ArgumentException($"{rgba.Length} bytes are too few for {width} x {height} pixels");

        fixed (byte* pixels = rgba)
            Rlgl.UpdateTexture(known.Id, x, y, width, height, PixelFormat.UncompressedR8G8B8A8, pixels);
        known.Smooth();
    }

    public int MakeTarget(int width, int height, bool depth)
    {
        // From here to Collected the library's messages are held back from the log, so each way
        // out has to come after that call.
        RaylibLog.Collect(); // the core tells what cannot be made
        var samples = depth ? GpuSamples.TryMake(width, height, Samples) : null; // without depth only whole pictures are drawn
        var frame = Rlgl.LoadFramebuffer();
        var texture = Rlgl.LoadTexture(null, width, height, PixelFormat.UncompressedR8G8B8A8, 1);
        Rlgl.FramebufferAttach(frame, texture, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        // With samples, drawing goes to their own frame, which has its own depth; this one only
        // receives the finished color.
        if (depth && samples == null)
        {
            var buffer = Rlgl.LoadTextureDepth(width, height, true);
            Rlgl.FramebufferAttach(frame, buffer, FramebufferAttachType.Depth, FramebufferAttachTextureType.Renderbuffer, 0);
        }

        var target = new GpuTarget(frame, texture, width, height, samples);
        var isComplete = Rlgl.FramebufferComplete(frame);
        RaylibLog.Collected();
        if (!isComplete)
        {
            // Also frees the texture, the samples and the depth buffer.
            target.Unload();
            return 0;
        }

        target.Smooth();
        return Keep(target);
    }

    public int MakeMesh(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices)
    {
        var vertexArray = Rlgl.LoadVertexArray();
        // The vertex array must stay bound until both buffers are loaded: it records the
        // attributes and the index buffer, which drawing later relies on.
        Rlgl.EnableVertexArray(vertexArray);
        uint vertexBuffer, indexBuffer;
        fixed (Vertex* data = vertices)
            vertexBuffer = Rlgl.LoadVertexBuffer(data, vertices.Length * sizeof(Vertex), false);
        DescribeVertices();
        fixed (ushort* data = indices)
            indexBuffer = Rlgl.LoadVertexBufferElement(data, indices.Length * sizeof(ushort), false);
        Rlgl.DisableVertexArray();
        return vertexBuffer == 0 ? 0 : Keep(new GpuMesh(vertexArray, vertexBuffer, indexBuffer));
    }

    public int MakeProgram(string source, out string? error)
    {
        const string head = "#version 330\n#define ";
        uint id;
        RaylibLog.Collect();
        fixed (byte* vertex = Encoding.UTF8.GetBytes($"{head}VERTEX\n{source}\0"))
        fixed (byte* fragment = Encoding.UTF8.GetBytes($"{head}FRAGMENT\n{source}\0"))
            id = Rlgl.LoadShaderCode((sbyte*)vertex, (sbyte*)fragment);
        var messages = RaylibLog.Collected();

        // The library puts its own program in place of one that fails.
        if (id == 0 || id == Rlgl.GetShaderIdDefault())
        {
            error = string.Join("; ", messages);
            return 0;
        }

        error = null;
        return Keep(new GpuProgram(id));
    }

    public void Free(int handle)
    {
        // Freeing a handle twice does nothing the second time, so its number cannot land in
        // _unused twice.
        if (Get<GpuObject>(handle) is not { } known)
            return;

        known.Unload();
        _objects[handle] = null;
        _unused.Push(handle);
    }

    public void ReadPixels(int target, Rect area, Span<byte> rgba)
    {
        // Handle 0, or one without a texture, reads the window.
        var from = Get<GpuTexture>(target);
        var (wholeWidth, wholeHeight) = from == null
            ? (Raylib.GetRenderWidth(), Raylib.GetRenderHeight())
            : (from.Width, from.Height);
        var (x, y, width, height) = Pixels(area, wholeWidth, wholeHeight);
        // Throws when the span is too short, and trims a longer one so that the alpha loop stays
        // within the area.
        rgba = rgba[..(width * height * 4)];
        if (from == null)
        {
            // Pixels are read from the bound framebuffer, so the window's must be bound.
            Rlgl.DisableFramebuffer();
            OpenGl.ReadWindow(x, y, width, height, rgba);
            for (var alpha = 3; alpha < rgba.Length; alpha += 4)
                rgba[alpha] = byte.MaxValue; // nothing shines through the window
            return;
        }

        // This fetches the whole picture, from which the rows of the area are cut. In one 100
        // wide, the area at x = 10, y = 2 starts at byte (2 * 100 + 10) * 4 = 840.
        var pixels = (byte*)Rlgl.ReadTexturePixels(from.Id, wholeWidth, wholeHeight, PixelFormat.UncompressedR8G8B8A8);
        if (pixels == null)
            return;

        for (var row = 0; row < height; row++)
            new ReadOnlySpan<byte>(pixels + ((y + row) * wholeWidth + x) * 4, width * 4).CopyTo(rgba[(row * width * 4)..]);
        // The library allocated this memory, and the caller has to give it back.
        Raylib.MemFree(pixels);
    }

    /// <summary>
    /// As uint a negative handle becomes huge and fails the same test as one past the end.
    /// </summary>
    private T? Get<T>(int handle) where T : GpuObject =>
        (uint)handle < (uint)_objects.Count ? _objects[handle] as T : null;

    private int Keep(GpuObject made)
    {
        if (!_unused.TryPop(out var handle))
        {
            handle = _objects.Count;
            _objects.Add(null);
        }

        _objects[handle] = made;
        return handle;
    }

    private static (int X, int Y, int Width, int Height) Pixels(Rect area, int width, int height)
    {
        // Fractions are cut off. That would turn -0.5 into 0, so the check for negative corners
        // looks at the area itself.
        var result = ((int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);
        if (area.X < 0 || area.Y < 0 || result.Item1 + result.Item3 > width || result.Item2 + result.Item4 > height)
            throw new ArgumentException($"{area} lies outside of {width} x {height} pixels");
        return result;
    }

    /// <summary>Tells the bound vertex array how a <see cref="Vertex"/> is laid out.</summary>
    private static void DescribeVertices()
    {
        // Works on the vertex array and vertex buffer bound at the moment, so both must be bound
        // before the call.
        Describe(0, 3, Rlgl.FLOAT, false, nameof(Vertex.Position));
        Describe(1, 3, Rlgl.FLOAT, false, nameof(Vertex.Normal));
        Describe(2, 2, Rlgl.FLOAT, false, nameof(Vertex.Uv));
        Describe(3, 2, Rlgl.FLOAT, false, nameof(Vertex.Uv2));
        // As a share, byte 255 reaches the shader as 1.0. Bones below are indices and keep their
        // value: 7 arrives as 7.0.
        Describe(4, 4, Rlgl.UNSIGNED_BYTE, true, nameof(Vertex.Color));
        Describe(5, 4, Rlgl.UNSIGNED_BYTE, false, nameof(Vertex.Bones));
        Describe(6, 4, Rlgl.UNSIGNED_BYTE, true, nameof(Vertex.Weights));
    }

    private static void Describe(uint attribute, int size, int type, bool asShare, string member)
    {
        // Taken from the field itself, so the order of fields in Vertex can change without a
        // change here.
        var offset = (int)Marshal.OffsetOf<Vertex>(member);
        Rlgl.SetVertexAttribute(attribute, size, type, asShare, sizeof(Vertex), offset);
        Rlgl.EnableVertexAttribute(attribute);
    }
}
