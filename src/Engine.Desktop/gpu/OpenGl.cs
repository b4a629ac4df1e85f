using System.Runtime.InteropServices;
using System.Text;

namespace Engine.Desktop;

/// <summary>What the driver can do, but the library's layer over it cannot.</summary>
internal static unsafe class OpenGl
{
    private const int Samples = 0x80A9, Rgba = 0x1908, Bytes = 0x1401;

    private static readonly nint Driver = NativeLibrary.TryLoad(FileName, out var library) ? library : 0;

    private static string FileName =>
        OperatingSystem.IsWindows() ? "opengl32.dll"
        : OperatingSystem.IsMacOS() ? "/System/Library/Frameworks/OpenGL.framework/OpenGL"
        : "libGL.so.1";

    /// <summary>Per pixel of the window; 0 = its edges are not smooth.</summary>
    public static int WindowSamples
    {
        get
        {
            var count = 0;
            if (Find("glGetIntegerv") is var read and not 0)
                ((delegate* unmanaged<int, int*, void>)read)(Samples, &count);
            return count;
        }
    }

    /// <summary>One of the driver's own texts.</summary>
    public static string Text(int number) => Find("glGetString") is var read and not 0
        ? Marshal.PtrToStringUTF8(((delegate* unmanaged<int, nint>)read)(number)) ?? ""
        : "";

    /// <summary>A part of the window, row by row from below.</summary>
    public static void ReadWindow(int x, int y, int width, int height, Span<byte> rgba)
    {
        fixed (byte* into = rgba)
            ((delegate* unmanaged<int, int, int, int, int, int, byte*, void>)Find("glReadPixels"))(x, y, width, height, Rgba, Bytes, into);
    }

    /// <summary>0 when the driver does not have it. A window must be open.</summary>
    public static nint Find(string function)
    {
        // On Windows the file has only the oldest functions, and one that finds the others.
        var found = Export(function);
        var finder = found == 0 ? Export("wglGetProcAddress") : 0;
        if (finder == 0)
            return found;

        fixed (byte* name = Encoding.ASCII.GetBytes(function + '\0'))
            return ((delegate* unmanaged<byte*, nint>)finder)(name);
    }

    private static nint Export(string function) =>
        Driver != 0 && NativeLibrary.TryGetExport(Driver, function, out var found) ? found : 0;
}
