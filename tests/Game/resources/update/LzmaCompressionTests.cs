/*
 * Checks LzmaCompression with files in a folder of its own: the header it writes, foreign files
 * with an end mark, empty and damaged input, and lists of files. The constructor writes "text"
 * anew for each test; "packed" and "back" are the usual names for the compressed and the unpacked
 * file. Failures are reported as LZMA_RESULT values, not as exceptions.
 */
using System.Text;
using static Meridel.LZMA_RESULT;

namespace Game.Tests;

public sealed class LzmaCompressionTests : TestGame
{
    private readonly string _folder = Directory.CreateDirectory(Path.Combine(App.LiveFolder, "lzma")).FullName;
    /// <summary>
    /// Numbered lines pack well but still leave more than the 500 bytes that the damage test
    /// reaches into.
    /// </summary>
    private readonly byte[] _text = Encoding.UTF8.GetBytes(string.Concat(Enumerable.Range(0, 20_000).Select(i => $"line {i}\n")));

    public LzmaCompressionTests() => File.WriteAllBytes(PathOf("text"), _text);

    public override void Dispose()
    {
        Directory.Delete(_folder, recursive: true);
        base.Dispose();
    }

    [Fact]
    public void Packs_into_the_form_of_the_common_tools()
    {
        // The first 13 bytes are compared, as 26 hex digits. Numbers are stored lowest byte first:
        // 00004000 is 0x00400000, or 4 MiB, and FA2F03 is 0x032FFA, or 208,890.
        Assert.Equal(LR_OK, LzmaCompression.CompressFileLzma(PathOf("text"), PathOf("packed")));

        // Settings, 4 MiB, and the length: 20,000 lines are 208,890 bytes.
        Assert.Equal("5D00004000" + "FA2F030000000000", Convert.ToHexString(File.ReadAllBytes(PathOf("packed")))[..26]);
        // The old file is longer than the result, so bytes left over from it would show up in the
        // comparison.
        File.WriteAllText(PathOf("back"), new string('x', 300_000));
        Assert.Equal(LR_OK, LzmaCompression.DecompressFileLzma(PathOf("packed"), PathOf("back")));
        Assert.Equal(_text, File.ReadAllBytes(PathOf("back")));
    }

    // "hello hello hello\n" as other tools write it, who do not know the length and put a mark at the end.
    [Fact]
    public void Unpacks_what_has_an_end_mark_in_place_of_a_length()
    {
        // The eight FF bytes after the five bytes of settings mean that the length is unknown, so
        // the decoder has to go on until it meets the mark.
        File.WriteAllBytes(PathOf("packed"), Convert.FromHexString("5D00008000FFFFFFFFFFFFFFFF00341949EE8DE94F7E21B620B7FFFFBA340000"));

        Assert.Equal(LR_OK, LzmaCompression.DecompressFileLzma(PathOf("packed"), PathOf("back")));
        Assert.Equal("hello hello hello\n", File.ReadAllText(PathOf("back")));
    }

    [Fact]
    public void An_empty_file_stays_empty()
    {
        // Replaces the text written by the constructor.
        File.WriteAllBytes(PathOf("text"), []);

        Assert.Equal(LR_OK, LzmaCompression.CompressFileLzma(PathOf("text"), PathOf("packed")));
        Assert.Equal(LR_OK, LzmaCompression.DecompressFileLzma(PathOf("packed"), PathOf("back")));
        Assert.Empty(File.ReadAllBytes(PathOf("back")));
    }

    /// <summary>
    /// Places count from the start of the packed file. Place 0 is the properties byte, which may be
    /// 224 at most; place 4 is the top byte of the dictionary size, making it 0x08400000; place 9
    /// is the fifth byte of the length, where 0x40 adds 256 GiB. Place 500 lies in the packed data,
    /// and a negative place takes 20 bytes off the end.
    /// </summary>
    [Theory]
    [InlineData(0, 0xFF)] // properties that do not exist
    [InlineData(4, 0x08)] // a dictionary of 128 MiB
    [InlineData(9, 0x40)] // more bytes than a file may have
    [InlineData(500, 0xFF)]
    [InlineData(-1, 0)] // cut off
    public void A_damaged_file_fails_and_leaves_the_old_one(int place, byte value)
    {
        LzmaCompression.CompressFileLzma(PathOf("text"), PathOf("packed"));
        var packed = File.ReadAllBytes(PathOf("packed"));
        if (place < 0)
            packed = packed[..^20];
        else
            packed[place] = value;

        File.WriteAllBytes(PathOf("packed"), packed);
        File.WriteAllText(PathOf("back"), "old");

        // The target must keep its old content even if the damage is found late, after much has
        // been unpacked.
        Assert.Equal(LR_FAILED, LzmaCompression.DecompressFileLzma(PathOf("packed"), PathOf("back")));
        Assert.Equal("old", File.ReadAllText(PathOf("back")));
        // Nor may the unfinished output stay behind.
        Assert.False(File.Exists(PathOf("back.part")));
    }

    [Fact]
    public void A_file_that_fails_does_not_stop_the_others()
    {
        LzmaCompression.CompressFileLzma(PathOf("text"), PathOf("packed"));
        var order = new LzmaCompression.ThreadParam { m_eProcessType = LzmaCompression.ProcessType.PT_DECOMPRESS };
        order.AddFileInfo(PathOf("missing"), PathOf("a"));
        // The input is good here, so the failure must be reported for the output.
        order.AddFileInfo(PathOf("packed"), PathOf("text/b")); // "text" is no folder
        // The folder does not exist yet and has to be created on the way.
        order.AddFileInfo(PathOf("packed"), PathOf("folder/c"));
        var calls = new List<(int, int, LZMA_RESULT, bool)>();
        order.m_cFileProgress = (_, _, number, count, result, isLast) => calls.Add((number, count, result, isLast));

        LzmaCompression.ProcessFileListLzma(order);

        // Numbers begin at 1, and isLast comes with the third file alone. The list is complete as
        // soon as ProcessFileListLzma returns, so nothing has to be waited for.
        Assert.Equal([(1, 3, LR_INPUT_FILE_ERROR, false), (2, 3, LR_OUTPUT_FILE_ERROR, false), (3, 3, LR_OK, true)], calls);
        Assert.Equal(_text, File.ReadAllBytes(PathOf("folder/c")));
    }

    private string PathOf(string name) => Path.Combine(_folder, name);
}
