namespace Engine;

/// <summary>Writes a bundle file; the same contents give the same bytes.</summary>
public sealed class BundleWriter
{
    public void Add(string name, byte[] content) => throw null!;
    public void Write(string file) => throw null!;
}
