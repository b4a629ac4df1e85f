namespace Engine;

public class Texture : EngineObject
{
    private protected Texture() { }
    public Texture(int width, int height) => throw null!;
    public static Texture? Decode(ReadOnlySpan<byte> file) => throw null!;
    public byte[] EncodePng() => throw null!;
    public int Width => throw null!;
    public int Height => throw null!;
    public Color Get(int x, int y) => throw null!;
    public void Set(int x, int y, Color color) => throw null!;
    public void Upload() => throw null!;
    /// <summary>Reads pixels of Draw.Target.</summary>
    public void Capture(Rect area) => throw null!;
    /// <summary>The graphics card's handle, made at first use.</summary>
    internal int Handle => throw null!;
}
