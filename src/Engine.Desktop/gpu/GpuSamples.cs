/*
 * Provides a framebuffer whose color and depth hold several samples per pixel, and copies its
 * color into a plain one. TryMake builds it or gives null, upon which RaylibGpu.MakeTarget makes
 * an ordinary depth buffer instead. GpuTarget owns the result: passes draw on Frame, Finish calls
 * CopyTo, and the target's Unload frees it. The OpenGL functions needed for this are found by name
 * through OpenGl.Find.
 */
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>
/// What a target is drawn on where the window has smooth edges: several samples to a pixel. No shader can read them, so
/// the target's own texture gets their mean.
/// </summary>
internal sealed unsafe class GpuSamples : GpuObject
{
    private const int Buffer = 0x8D41, Rgba = 0x8058, Depth24 = 0x81A6;
    private const int From = 0x8CA8, Into = 0x8CA9, Colors = 0x4000, Nearest = 0x2600;

    /// <summary>
    /// These pointers are looked up once for the whole run, so a window must be open before they
    /// are first used. What the driver lacks stays null, which TryMake checks.
    /// </summary>
    private static readonly delegate* unmanaged<int, uint*, void> Make =
        (delegate* unmanaged<int, uint*, void>)OpenGl.Find("glGenRenderbuffers");
    private static readonly delegate* unmanaged<int, uint*, void> Delete =
        (delegate* unmanaged<int, uint*, void>)OpenGl.Find("glDeleteRenderbuffers");
    private static readonly delegate* unmanaged<int, uint, void> Bind =
        (delegate* unmanaged<int, uint, void>)OpenGl.Find("glBindRenderbuffer");
    private static readonly delegate* unmanaged<int, int, int, int, int, void> Store =
        (delegate* unmanaged<int, int, int, int, int, void>)OpenGl.Find("glRenderbufferStorageMultisample");
    private static readonly delegate* unmanaged<int, int, int, int, int, int, int, int, int, int, void> Copy =
        (delegate* unmanaged<int, int, int, int, int, int, int, int, int, int, void>)OpenGl.Find("glBlitFramebuffer");

    private readonly int _width, _height;
    private uint _colors; // the frame deletes its depth by itself

    private GpuSamples(int width, int height, int count)
    {
        (_width, _height) = (width, height);
        Frame = Rlgl.LoadFramebuffer();
        // MakeBuffer reads _width and _height, so they have to be set by now.
        _colors = MakeBuffer(Rgba, count);
        Rlgl.FramebufferAttach(Frame, _colors, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Renderbuffer, 0);
        Rlgl.FramebufferAttach(
            Frame, MakeBuffer(Depth24, count), FramebufferAttachType.Depth, FramebufferAttachTextureType.Renderbuffer, 0);
    }

    public uint Frame { get; }

    /// <summary>Null when the driver refuses: the edges stay rough then.</summary>
    public static GpuSamples? TryMake(int width, int height, int count)
    {
        // With 0 or 1 samples there is nothing to take a mean of, and the caller uses its plain
        // way.
        if (count < 2 || Make == null || Delete == null || Bind == null || Store == null || Copy == null)
            return null;

        var made = new GpuSamples(width, height, count);
        if (Rlgl.FramebufferComplete(made.Frame))
            return made;

        made.Unload();
        return null;
    }

    /// <summary>Once all is drawn.</summary>
    public void CopyTo(uint frame)
    {
        Rlgl.BindFramebuffer(From, Frame);
        Rlgl.BindFramebuffer(Into, frame);
        // Resolving samples needs two areas of equal size. Only color is copied. Both bindings
        // stay changed; the next BeginPass or the end of Draw sets them anew.
        Copy(0, 0, _width, _height, 0, 0, _width, _height, Colors, Nearest);
    }

    public override void Unload()
    {
        Rlgl.UnloadFramebuffer(Frame);
        fixed (uint* colors = &_colors)
            Delete(1, colors);
    }

    private uint MakeBuffer(int format, int count)
    {
        uint buffer;
        Make(1, &buffer);
        Bind(Buffer, buffer);
        // Storage goes to whichever buffer is bound, so binding comes first.
        Store(Buffer, count, format, _width, _height);
        Bind(Buffer, 0);
        return buffer;
    }
}
