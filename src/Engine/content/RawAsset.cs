namespace Engine;

public sealed class RawAsset : EngineObject
{
    internal RawAsset(byte[] bytes) => Bytes = bytes;
    public byte[] Bytes { get; }
    public string Text => throw null!;
}
