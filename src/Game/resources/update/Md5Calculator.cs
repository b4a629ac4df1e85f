using System.Buffers;
using System.Security.Cryptography;

namespace Meridel;

/// <summary>MD5 of files and bytes as 32 lower-case hexadecimal digits. One thread at a time.</summary>
public sealed class Md5Calculator
{
    /// <summary>For scripts: how each byte is written.</summary>
    public const string HEXADECIMAL_FORMAT = "x2";

    private const int BlockSize = 256 * 1024;

    private IncrementalHash? m_cMd5 = IncrementalHash.CreateHash(HashAlgorithmName.MD5);

    /// <summary>Empty for a file that is empty, missing, not readable or not the game's own.</summary>
    public string ComputeHash(string strFilePath)
    {
        if (!OwnFolders.CanRead(strFilePath) || !File.Exists(strFilePath))
            return "";

        try
        {
            using var file = new FileStream(
                strFilePath, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete, bufferSize: 0);
            return file.Length == 0 ? "" : ComputeHash(file, "Used an invalid md5 instance!");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Repo.LogError(e.Message);
            return "";
        }
    }

    /// <summary>Empty for no bytes.</summary>
    public string ComputeHash(byte[]? aBuffer) =>
        aBuffer is null or [] ? "" : ComputeHash(new MemoryStream(aBuffer), "Used an invalid md5 instance!");

    /// <summary>From the present place to the end. A stream without a rest has a hash too.</summary>
    public string ComputeHash(Stream? cStream) =>
        cStream is null ? "" : ComputeHash(cStream, "You used an invalid md5 instance!");

    /// <summary>It cannot hash any more.</summary>
    public void Clear()
    {
        m_cMd5?.Dispose();
        m_cMd5 = null;
    }

    private string ComputeHash(Stream content, string whenCleared)
    {
        if (m_cMd5 is null)
        {
            Repo.LogError(whenCleared);
            return "";
        }

        var block = ArrayPool<byte>.Shared.Rent(BlockSize);
        try
        {
            for (int count; (count = content.Read(block)) > 0;)
                m_cMd5.AppendData(block, 0, count);
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(block);
        }

        return Convert.ToHexStringLower(m_cMd5.GetHashAndReset());
    }
}
