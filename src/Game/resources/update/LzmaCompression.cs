/*
 * Turns one file into another by LZMA and reports the outcome as a code, not as an exception. The
 * methods that take paths, ProcessFileListLzma among them, go through Convert, which opens both
 * files and runs a delegate over their streams. That delegate ends in Pack or Unpack, which handle
 * the head themselves and leave the contents to Copy. No state is shared between calls except the
 * order that a list passes in.
 */
using System.Buffers;
using System.Buffers.Binary;
using SharpCompress.Compressors.LZMA;

namespace Meridel;

public enum LZMA_RESULT { LR_OK, LR_FAILED, LR_INPUT_FILE_ERROR, LR_OUTPUT_FILE_ERROR }

/// <summary>
/// Files in the form of the classic ".lzma" tools: five bytes of properties, the length of the contents as an int64,
/// little-endian, then the packed bytes. Works on any thread.
/// </summary>
public static partial class LzmaCompression
{
    private const int DictionarySize = 1 << 22, FastBytes = 32;
    /// <summary>
    /// 64 MiB. Pack's default of 4 MiB is well below; a file packed with a dictionary above this
    /// limit is refused by Unpack.
    /// </summary>
    private const int LargestDictionary = 1 << 26;
    private const int PropertiesLength = 5, HeadLength = PropertiesLength + sizeof(long);
    private const int BlockSize = 256 * 1024;
    private const long ToMarker = -1; // the length that tools write who did not know it yet

    public delegate void SetFileProgress(int nFileIndex, long lInSize, long lOutSize);

    /// <summary>For scripts. The coder reports its progress to nobody.</summary>
    public sealed class TxCodeProgress
    {
        public int m_nFileIdx;
        public SetFileProgress? m_cFileProgress;

        public void SetProgress(long lInSize, long lOutSize) { }
    }

    public static LZMA_RESULT CompressFileLzma(string strInputFile, string strOutputFile, TxCodeProgress? cProgress = null) =>
        Convert(strInputFile, strOutputFile, PackWhole);

    public static LZMA_RESULT DecompressFileLzma(string strInputFile, string strOutputFile, TxCodeProgress? cProgress = null) =>
        Convert(strInputFile, strOutputFile, UnpackWhole);

    /// <param name="largest">More bytes never come out, whatever the file claims.</param>
    internal static LZMA_RESULT Decompress(string input, string output, long largest) =>
        Convert(input, output, (source, target) => Unpack(source, target, largest));

    private static void PackWhole(Stream source, Stream target) => Pack(source, target);

    private static void UnpackWhole(Stream source, Stream target) => Unpack(source, target, UpdateSettings.LargestFile);

    // The output appears only when all went well.
    private static LZMA_RESULT Convert(string input, string output, Action<Stream, Stream> convert, ThreadParam? order = null)
    {
        // Names the stage that is under way, so an exception returns the code of the step that
        // threw. A failure in the conversion or in Commit gives LR_FAILED.
        var result = LZMA_RESULT.LR_INPUT_FILE_ERROR;
        try
        {
            using var source = File.OpenRead(OwnFolders.Readable(input));
            result = LZMA_RESULT.LR_OUTPUT_FILE_ERROR;
            using var target = new AtomicFile(OwnFolders.Replaceable(output));
            result = LZMA_RESULT.LR_FAILED;
            convert(source, target.Stream);
            target.Commit(flush: false);
            return LZMA_RESULT.LR_OK;
        }
        catch (Exception e)
        {
            Repo.LogWarning($"{input} not converted to {output}: {e.Message}");
            // Once set it stays set, so one full disk marks the whole list. A single file has no
            // order to mark.
            order?.IsDiskFull |= StoredFile.IsDiskFull(e);
            return result;
        }
    }

    /// <param name="dictionary">Bytes that the coder looks back. It needs some ten times as much memory.</param>
    internal static void Pack(Stream source, Stream target, int dictionary = DictionarySize)
    {
        using var coder = LzmaStream.Create(new LzmaEncoderProperties(false, dictionary, FastBytes), false, target);
        var length = new byte[sizeof(long)];
        // Takes the whole length, while Copy starts at the present place: the source must be
        // seekable and stand at its start.
        BinaryPrimitives.WriteInt64LittleEndian(length, source.Length);
        target.Write(coder.Properties);
        target.Write(length);
        Copy(source, coder, long.MaxValue);
    }

    internal static void Unpack(Stream source, Stream target, long largest)
    {
        var head = new byte[HeadLength];
        source.ReadExactly(head);
        // Byte 0 is skipped; bytes 1 to 4 hold the dictionary size and bytes 5 to 12 the length.
        var dictionary = BinaryPrimitives.ReadUInt32LittleEndian(head.AsSpan(1));
        var length = BinaryPrimitives.ReadInt64LittleEndian(head.AsSpan(PropertiesLength));
        // Checked before the decoder exists, so a false head cannot make it reserve huge memory. A
        // length of -1 passes, and then only Copy holds the limit.
        if (dictionary > LargestDictionary || length < ToMarker || length > largest)
            throw new InvalidDataException($"{length} bytes with a dictionary of {dictionary}");

        if (length == 0)
            return;

        using var coder = LzmaStream.Create(head[..PropertiesLength], source, source.Length - HeadLength, length, leaveOpen: true);
        Copy(coder, target, largest);
    }

    private static void Copy(Stream source, Stream target, long largest)
    {
        var block = ArrayPool<byte>.Shared.Rent(BlockSize);
        try
        {
            for (int count; (count = source.Read(block, 0, block.Length)) > 0;)
            {
                // Counted before writing, so the target never gets more than the limit. With
                // 300,000 allowed, a first read of 262,144 leaves 37,856, and a second of 40,000
                // throws unwritten.
                largest -= count;
                if (largest < 0)
                    throw new InvalidDataException("too many bytes");

                target.Write(block, 0, count);
            }
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(block);
        }
    }
}
