using System.Text;

namespace Engine;

/// <summary>A file that the engine hands over as it is.</summary>
public sealed class RawAsset : EngineObject
{
    internal RawAsset(byte[] bytes) => Bytes = bytes;

    public byte[] Bytes { get; }

    /// <summary>The bytes as UTF-8, without a byte-order mark.</summary>
    public string Text => field ??= Bytes.AsSpan().StartsWith(Encoding.UTF8.Preamble)
        ? Encoding.UTF8.GetString(Bytes, Encoding.UTF8.Preamble.Length, Bytes.Length - Encoding.UTF8.Preamble.Length)
        : Encoding.UTF8.GetString(Bytes);
}
