namespace Engine;

public sealed class RenderTarget : Texture
{
    public RenderTarget(int width, int height, int depthBits) => throw null!;
    public bool Make() => throw null!;
    public bool IsMade => throw null!;
    public void Free() => throw null!;
    public static RenderTarget? Borrow(int width, int height, int depthBits) => throw null!;
    public void GiveBack() => throw null!;
}
