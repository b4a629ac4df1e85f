using Raylib_cs;

namespace Engine.Desktop;

/// <summary>What one handle stands for.</summary>
internal abstract class GpuObject
{
    public abstract void Unload();
}

internal class GpuTexture(uint id, int width, int height, bool smallerCopies) : GpuObject
{
    public uint Id => id;
    public int Width => width;
    public int Height => height;

    /// <summary>Call after each change: smaller copies are made of the pixels as they are.</summary>
    public unsafe void Smooth()
    {
        var smaller = Rlgl.TEXTURE_FILTER_LINEAR;
        if (smallerCopies)
        {
            int levels;
            Rlgl.GenTextureMipmaps(id, width, height, PixelFormat.UncompressedR8G8B8A8, &levels);
            smaller = Rlgl.TEXTURE_FILTER_MIP_LINEAR;
        }

        Rlgl.TextureParameters(id, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_MIN_FILTER, smaller);
        var wrap = smallerCopies ? Rlgl.TEXTURE_WRAP_REPEAT : Rlgl.TEXTURE_WRAP_CLAMP;
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_WRAP_S, wrap);
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_WRAP_T, wrap);
    }

    public override void Unload() => Rlgl.UnloadTexture(id);
}

internal sealed class GpuTarget(uint frame, uint texture, int width, int height, GpuSamples? samples)
    : GpuTexture(texture, width, height, false)
{
    /// <summary>To draw on.</summary>
    public uint Frame => samples?.Frame ?? frame;

    /// <summary>After each pass: only now the texture shows what was drawn.</summary>
    public void Finish() => samples?.CopyTo(frame);

    public override void Unload()
    {
        samples?.Unload();
        Rlgl.UnloadFramebuffer(frame); // takes the depth buffer along
        base.Unload();
    }
}

internal sealed class GpuMesh(uint vertexArray, uint vertices, uint indices) : GpuObject
{
    public uint VertexArray => vertexArray;

    public override void Unload()
    {
        Rlgl.UnloadVertexArray(vertexArray);
        Rlgl.UnloadVertexBuffer(vertices);
        Rlgl.UnloadVertexBuffer(indices);
    }
}
