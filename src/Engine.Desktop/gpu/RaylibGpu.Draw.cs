/*
 * Draws a whole RenderList with OpenGL calls, leaving out state changes the card does not need.
 * Draw uploads the plain triangles, then DrawPass runs for each pass: BeginPass picks and clears
 * the target, and each item gets its state, program, uniforms, matrices and vertex array before it
 * is drawn. The fields _program, _last, _textures and _unit mirror what is bound on the card.
 * Whatever changes a binding behind their back must reset them, as SetBlend does, or a needed call
 * is skipped.
 */
using Raylib_cs;

namespace Engine.Desktop;

internal sealed unsafe partial class RaylibGpu
{
    private const int CounterClockwise = 0; // what OpenGL calls the front

    // Depth runs from 0 to 1 in our matrices and from -1 to 1 on this card.
    private static readonly Matrix4x4 CardDepth = new(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 2, 0, 0, 0, -1, 1);

    /// <summary>
    /// Used in turn, one for each call of Draw.
    /// </summary>
    private readonly TriangleBuffer[] _triangles = [new(), new(), new()]; // the card may still read the last ones
    /// <summary>
    /// The OpenGL texture last bound to each unit; 0 means not known, so the next Bind goes
    /// through.
    /// </summary>
    private readonly uint[] _textures = new uint[16];
    /// <summary>
    /// _pass runs on from frame to frame, so that a program does not take a new pass for the one it
    /// remembers. _unit is the active texture unit, -1 when unknown.
    /// </summary>
    private int _frame, _pass, _unit;
    private GpuProgram? _program;
    private DrawItem _last;

    public void Draw(RenderList list)
    {
        var triangles = _triangles[_frame++ % _triangles.Length];
        triangles.Fill(list);
        // Between two frames, making or updating textures may have changed what is bound.
        Array.Clear(_textures);
        // This names the side that culling drops: counter-clockwise triangles vanish and clockwise
        // ones stay.
        Rlgl.SetCullFace(CounterClockwise);
        for (var i = 0; i < list.PassCount; i++)
            DrawPass(list, in list.Passes[i], triangles);

        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        // Back to unit 0 and no bindings, so that calls outside of Draw start from a known state.
        Rlgl.ActiveTextureSlot(_unit = 0);
        Rlgl.DisableFramebuffer();
        _program = null;
    }

    private void DrawPass(RenderList list, in Pass pass, TriangleBuffer triangles)
    {
        BeginPass(in pass);
        // Applied after the projection, it makes z into 2z - w: with w = 1, depth 0 becomes -1,
        // 0.5 becomes 0 and 1 stays 1.
        var projection = pass.Projection * CardDepth;
        _pass++;
        // No handle or offset is -1, so the first item sets everything, even for mesh 0, the plain
        // triangles.
        _last = new() { Program = -1, Mesh = -1, Uniform = -1 };
        for (var i = pass.FirstItem; i < pass.FirstItem + pass.ItemCount; i++)
        {
            ref readonly var item = ref list.Items[i];
            var mesh = Get<GpuMesh>(item.Mesh);
            // A handle that was freed gives null, and its item is skipped. As _last is left alone,
            // it still describes what the card has.
            if (Get<GpuProgram>(item.Program) is not { } program || (mesh == null && item.Mesh != 0) || item.Count == 0)
                continue;

            // This must come before program, uniforms and mesh: SetBlend can undo those bindings,
            // and the comparisons below then renew them.
            SetState(in item);
            if (program != _program)
                Rlgl.EnableShader(program.Id);
            _program = program;
            // Uniforms reach the program in use, so it has to be enabled above.
            program.SetPass(_pass, in pass.View, in projection);
            if (item.Program != _last.Program || item.Uniform != _last.Uniform || item.UniformCount != _last.UniformCount)
                SetUniforms(program, list.Uniforms.AsSpan(item.Uniform, item.UniformCount));
            program.SetMatrices(list.Matrices.AsSpan(item.Matrix, item.MatrixCount));

            if (item.Mesh != _last.Mesh)
                Rlgl.EnableVertexArray(mesh?.VertexArray ?? triangles.VertexArray);
            // First and Count are vertices for plain triangles, but indices for a mesh. The null
            // means that the indices come from the buffer its vertex array remembers.
            if (mesh == null)
                Rlgl.DrawVertexArray(item.First, item.Count);
            else
                Rlgl.DrawVertexArrayElements(item.First, item.Count, null);
            _last = item;
        }

        // The scissor would also cut the copy that Finish makes.
        Rlgl.DisableScissorTest();
        Get<GpuTarget>(pass.Target)?.Finish();
    }

    private void BeginPass(in Pass pass)
    {
        // Handle 0, or one whose target is gone, draws on the window.
        if (Get<GpuTarget>(pass.Target) is { } target)
        {
            Rlgl.EnableFramebuffer(target.Frame);
            Rlgl.Viewport(0, 0, target.Width, target.Height);
        }
        else
        {
            Rlgl.DisableFramebuffer();
            Rlgl.Viewport(0, 0, Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        }

        Rlgl.EnableDepthTest();
        // Clearing obeys the depth mask and the scissor, so what the last pass left must not hold
        // here.
        Rlgl.EnableDepthMask();
        Rlgl.DisableScissorTest();
        if (!pass.ClearColor && !pass.ClearDepth)
            return;

        // One call clears both; a mask spares the other.
        Rlgl.ColorMask(pass.ClearColor, pass.ClearColor, pass.ClearColor, pass.ClearColor);
        if (!pass.ClearDepth)
            Rlgl.DisableDepthMask();
        // Red is the lowest byte: 0xFF0000FF clears to opaque red.
        var color = Vertex.Pack(pass.Background);
        Rlgl.ClearColor((byte)color, (byte)(color >> 8), (byte)(color >> 16), (byte)(color >> 24));
        Rlgl.ClearScreenBuffers();
        Rlgl.ColorMask(true, true, true, true);
        Rlgl.EnableDepthMask();
    }

    private void SetUniforms(GpuProgram program, ReadOnlySpan<Uniform> uniforms)
    {
        foreach (ref readonly var uniform in uniforms)
        {
            // A uniform with a texture handle is a texture, else a plain value. A target's handle
            // works too, since GpuTarget is a GpuTexture. If the texture is gone, the unit keeps
            // what it had.
            if (uniform.Texture == 0)
                program.SetValue(uniform.Property, uniform.Value);
            else if (program.Unit(uniform.Property) is >= 0 and var unit && Get<GpuTexture>(uniform.Texture) is { } texture)
                Bind(unit, texture.Id);
        }
    }

    private void Bind(int unit, uint texture)
    {
        // Only units 0 to 15 are tracked; a texture for a higher one is not bound.
        if (unit >= _textures.Length || _textures[unit] == texture)
            return;

        if (unit != _unit)
            Rlgl.ActiveTextureSlot(_unit = unit);
        Rlgl.EnableTexture(texture);
        _textures[unit] = texture;
    }

    private void SetState(in DrawItem item)
    {
        // At the start of a pass _last holds only defaults, which say nothing about the card, so
        // all five states are set.
        var first = _last.Program < 0;
        if (first || item.Blend != _last.Blend)
            SetBlend(item.Blend);
        if (first || item.DepthTest != _last.DepthTest)
            Switch(item.DepthTest, &Rlgl.EnableDepthTest, &Rlgl.DisableDepthTest);
        if (first || item.DepthWrite != _last.DepthWrite)
            Switch(item.DepthWrite, &Rlgl.EnableDepthMask, &Rlgl.DisableDepthMask);
        if (first || item.Cull != _last.Cull)
            Switch(item.Cull, &Rlgl.EnableBackfaceCulling, &Rlgl.DisableBackfaceCulling);
        if (first || item.Scissor != _last.Scissor)
            SetScissor(item.Scissor);
    }

    private static void Switch(bool on, delegate*<void> enable, delegate*<void> disable)
    {
        if (on)
            enable();
        else
            disable();
    }

    private void SetBlend(Blend blend)
    {
        if (blend == Blend.None)
        {
            Rlgl.DisableColorBlend();
            return;
        }

        // Alpha adds up like paint on a sheet, so that a target can itself be blended later.
        Rlgl.EnableColorBlend();
        // Normal blending of alpha 0.5 over 0.5 gives 0.5 + 0.5 * 0.5 = 0.75. Add leaves the alpha
        // below as it is.
        var below = blend == Blend.Add ? Rlgl.ONE : Rlgl.ONE_MINUS_SRC_ALPHA;
        var alpha = blend == Blend.Add ? Rlgl.ZERO : Rlgl.ONE;
        Rlgl.SetBlendFactorsSeparate(Rlgl.SRC_ALPHA, below, alpha, below, Rlgl.FUNC_ADD, Rlgl.FUNC_ADD);
        // Puts the factors set above into effect, so it has to follow them.
        Rlgl.SetBlendMode(BlendMode.CustomSeparate);

        // The library uses the occasion to draw things of its own: nothing is bound any more as we left it.
        _program = null;
        _last.Mesh = _last.Uniform = _unit = -1;
        Array.Clear(_textures);
    }

    private static void SetScissor(Rect area)
    {
        if (area == default)
        {
            Rlgl.DisableScissorTest();
            return;
        }

        // Whole pixels, so that neighbours neither overlap nor leave a gap.
        var (left, bottom) = ((int)MathF.Round(area.X), (int)MathF.Round(area.Y));
        // Edges are rounded, not sizes: from 10.4 with width 10.2 the area covers 10 to 21, and a
        // neighbour starting at 20.6 begins at 21.
        var (right, top) = ((int)MathF.Round(area.X + area.Width), (int)MathF.Round(area.Y + area.Height));
        Rlgl.EnableScissorTest();
        Rlgl.Scissor(left, bottom, Math.Max(right - left, 0), Math.Max(top - bottom, 0));
    }

    /// <summary>The plain triangles of one list.</summary>
    private sealed class TriangleBuffer
    {
        private uint _buffer;
        private int _room;

        public uint VertexArray { get; private set; }

        public void Fill(RenderList list)
        {
            // Finds the end of the last vertex in use: items at 0 with 6 and at 6 with 3 need 9.
            // Uploading from the start keeps each item's First valid.
            var count = 0;
            for (var pass = 0; pass < list.PassCount; pass++)
            {
                ref readonly var known = ref list.Passes[pass];
                for (var i = known.FirstItem; i < known.FirstItem + known.ItemCount; i++)
                    if (list.Items[i].Mesh == 0)
                        count = Math.Max(count, list.Items[i].First + list.Items[i].Count);
            }

            if (count == 0)
                return;

            if (count > _room)
                MakeRoom(count);
            fixed (Vertex* data = list.Triangles)
                Rlgl.UpdateVertexBuffer(_buffer, data, count * sizeof(Vertex), 0);
        }

        private void MakeRoom(int count)
        {
            if (_room > 0)
            {
                Rlgl.UnloadVertexArray(VertexArray);
                Rlgl.UnloadVertexBuffer(_buffer);
            }

            // At least doubling makes new buffers rare: room for 100 grows to 200 when 120 are
            // needed. The old content may go, as Fill writes all of it again.
            _room = Math.Max(count, _room * 2);
            VertexArray = Rlgl.LoadVertexArray();
            Rlgl.EnableVertexArray(VertexArray);
            _buffer = Rlgl.LoadVertexBuffer(null, _room * sizeof(Vertex), true);
            DescribeVertices();
            Rlgl.DisableVertexArray();
        }
    }
}
