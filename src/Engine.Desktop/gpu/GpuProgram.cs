/*
 * Holds one linked shader program and sends it uniforms, leaving out pass matrices and property
 * values it already has. RaylibGpu.DrawPass puts the program in use, then calls SetPass, SetValue
 * or Unit for the properties, and SetMatrices before the draw. Properties are numbers; Find turns
 * each into a slot and asks the driver for its location once. OpenGL keeps uniforms in the program
 * while another one is in use, so what is remembered here stays true between items.
 */
using System.Text;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>A linked program. It remembers what it was sent, so that only changes travel.</summary>
internal sealed unsafe class GpuProgram : GpuObject
{
    private readonly int _model, _view, _projection, _bones;
    private Slot[] _slots = [];
    private int _units;
    /// <summary>
    /// RaylibGpu raises its counter before the first pass, so that pass is 1 and differs from this
    /// 0.
    /// </summary>
    private int _pass;

    public GpuProgram(uint id)
    {
        Id = id;
        _model = Locate("uModel");
        _view = Locate("uView");
        _projection = Locate("uProjection");
        _bones = Locate("uBones");
    }

    public uint Id { get; }

    /// <summary>The program must be in use.</summary>
    public void SetPass(int pass, in Matrix4x4 view, in Matrix4x4 projection)
    {
        if (_pass == pass)
            return;

        _pass = pass;
        // .NET's matrices multiply row vectors, Raylib's column vectors; transposing turns one
        // into the other.
        Rlgl.SetUniformMatrix(_view, Matrix4x4.Transpose(view));
        Rlgl.SetUniformMatrix(_projection, Matrix4x4.Transpose(projection));
    }

    /// <summary>The model's matrix, then its bones.</summary>
    public void SetMatrices(ReadOnlySpan<Matrix4x4> matrices)
    {
        if (_model >= 0)
            Rlgl.SetUniformMatrix(_model, Matrix4x4.Transpose(matrices[0]));

        // Entry 0 is the model's own, so 3 matrices mean 2 bones. Bones beyond MaxBones are left
        // out.
        var count = Math.Min(matrices.Length - 1, ShaderHead.MaxBones);
        if (_bones < 0 || count == 0)
            return;

        var turned = stackalloc Matrix4x4[count];
        for (var i = 0; i < count; i++)
            turned[i] = Matrix4x4.Transpose(matrices[i + 1]);
        Rlgl.SetUniformMatrices(_bones, turned, count);
    }

    public void SetValue(int property, Vector4 value)
    {
        ref var slot = ref Find(property);
        if (slot.Location < 0 || slot.Sent == value)
            return;

        slot.Sent = value;
        Rlgl.SetUniform(slot.Location, &value, (int)ShaderUniformDataType.Vec4, 1);
    }

    /// <summary>The texture unit from which the program reads this property; -1 when it does not.</summary>
    public int Unit(int property)
    {
        ref var slot = ref Find(property);
        if (slot.Location < 0 || slot.Unit >= 0)
            return slot.Unit;

        // Units are given out in order of first use: 0, 1, 2. The sampler is told its number once.
        var unit = slot.Unit = _units++;
        Rlgl.SetUniform(slot.Location, &unit, (int)ShaderUniformDataType.Int, 1);
        return unit;
    }

    public override void Unload() => Rlgl.UnloadShaderProgram(Id);

    private ref Slot Find(int property)
    {
        if (property >= _slots.Length)
        {
            var known = _slots.Length;
            // Property 5 in an empty table makes 6 slots, property 6 then makes 12. Resizing
            // replaces the array, so a ref from an earlier call must not be kept.
            Array.Resize(ref _slots, Math.Max(property + 1, known * 2));
            _slots.AsSpan(known).Fill(new() { Location = Slot.Unknown });
        }

        ref var slot = ref _slots[property];
        // NaN equals nothing, so SetValue sends the first value even when it is zero.
        if (slot.Location == Slot.Unknown)
            slot = new() { Location = Locate(Shader.NameOf(property)), Unit = -1, Sent = new(float.NaN) };
        return ref slot;
    }

    private int Locate(string name)
    {
        fixed (byte* text = Encoding.ASCII.GetBytes(name + '\0'))
            return Rlgl.GetLocationUniform(Id, (sbyte*)text);
    }

    private struct Slot
    {
        /// <summary>
        /// Not looked up yet; -1 is the driver's answer for a uniform the program lacks.
        /// </summary>
        public const int Unknown = -2;
        public int Location, Unit;
        public Vector4 Sent;
    }
}
