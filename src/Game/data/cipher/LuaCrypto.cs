namespace Meridel;

/// <summary>The container in which scripts and tables travel. What lacks its marker is plain and passes as it is.</summary>
[NoOverrides]
public static class LuaCrypto
{
    private static byte[]? _encryptKey;

    private static ReadOnlySpan<byte> _flag => [0xCA, 0xB0, 0xA2, 0xD9, 0xA2, 0xDA, 0xA2, 0xDB];

    /// <summary>16 bytes from the settings of the game's package. The content tool uses the same.</summary>
    internal static byte[] Key
    {
        get => _encryptKey ?? throw new InvalidOperationException("The settings gave no key for scripts and tables");
        set => _encryptKey = value.Length == 16
            ? value
            : throw new ArgumentException($"The key for scripts and tables has {value.Length} bytes in place of 16");
    }

    /// <summary>The plain text, or null when it is damaged or was enciphered with another key.</summary>
    public static byte[]? Decrypt(byte[]? data) => IsContainer(data) ? Decrypt(data!, Key) : data;

    /// <summary>With the key of a package that this process does not run on.</summary>
    internal static byte[]? Decrypt(byte[] data, byte[] key) =>
        IsContainer(data) ? Xxtea.Decrypt(data.AsSpan(_flag.Length), key) : data;

    public static byte[]? Encrypt(byte[]? data)
    {
        if (data is null or [])
            return data;

        var text = data.AsSpan();
        if (text.StartsWith(TableText.ByteOrderMark))
            text = text[TableText.ByteOrderMark.Length..];
        if (text.IsEmpty)
            return [];

        var container = Xxtea.Encrypt(text, Key, free: _flag.Length);
        _flag.CopyTo(container);
        return container;
    }

    private static bool IsContainer(byte[]? data) => data?.Length > _flag.Length && data.AsSpan().StartsWith(_flag);
}
