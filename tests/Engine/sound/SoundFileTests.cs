/*
 * Reads small WAV files built in memory and one Ogg file from disk through Sound.FromFile, and
 * checks the 16-bit samples, the channels and the length that result. Wav puts a file together
 * from hex text for the format and the data, which lets each case state its bytes directly.
 * Damaged versions of the same files must end in an InvalidDataException that names the file.
 */
using System.Runtime.CompilerServices;

namespace Engine.Tests;

public sealed class SoundFileTests
{
    /// <summary>
    /// The size in the middle is left at zero, so these tests also demand a reader that does not
    /// rely on it.
    /// </summary>
    private const string Riff = "52494646 00000000 57415645";

    // Kind 1 = plain, 3 = float; then channels, rate 8000, bytes a second, bytes a frame, bits.
    [Theory]
    [InlineData("0100 0100 401F0000 401F0000 0100 0800", "80 00 FF", 1, new short[] { 0, -32768, 32512 })]
    [InlineData("0100 0200 401F0000 007D0000 0400 1000", "0100 FFFF 3412 0080", 2, new short[] { 1, -1, 0x1234, -32768 })]
    [InlineData("0100 0100 401F0000 C05D0000 0300 1800", "FF3412", 1, new short[] { 0x1234 })]
    [InlineData("0300 0100 401F0000 007D0000 0400 2000", "0000003F 000000C0", 1, new short[] { 16383, -32767 })]
    [InlineData("0100 0300 401F0000 80BB0000 0600 1000", "0100 0200 0300 0400 0500 0600", 2, new short[] { 1, 2, 4, 5 })]
    public void Wav_files_of_all_plain_kinds_are_read(string format, string data, int channels, short[] expected)
    {
        var sound = Sound.FromFile("test", Wav(format, data));

        // 8-bit samples are unsigned around 128, so FF gives 127 * 256 = 32512. 24-bit ones lose
        // their lowest byte. The float 0.5 gives 16383 and -2 is held to -1, giving -32767. Of
        // three channels the first two are kept.
        Assert.Equal(expected, sound.Samples);
        Assert.Equal(channels, sound.Channels);
        Assert.Equal(expected.Length / channels / 8000f, sound.Length);
    }

    [Fact]
    public void Ogg_files_are_decoded()
    {
        // 50 ms at 8 kHz: left a tone of 400 Hz as loud as 16000, right silence.
        var sound = Sound.FromFile("tone", Tone());

        Assert.Equal((2, 8000, 400), (sound.Channels, sound.Rate, sound.FrameCount));
        // At 8000 Hz a wave of 400 Hz takes 20 frames, so the 11th begins at frame 200 and peaks
        // at 205. The index is doubled because left and right alternate. The ranges are wide
        // because the format is lossy.
        Assert.InRange(sound.Samples[2 * 205], 14000, 18000);   // a quarter of the 11th wave
        Assert.InRange(sound.Samples[2 * 215], -18000, -14000); // three quarters of it
        Assert.InRange(sound.Samples[2 * 205 + 1], -500, 500);
    }

    [Fact]
    public void Damaged_files_are_refused_by_name()
    {
        var good = Wav("0100 0100 401F0000 007D0000 0200 1000", "0100 0200 0300 0400");
        // Besides the cases noted below: an empty file, one without any known header, one that
        // lacks the last byte of its data, and one cut at byte 30, inside the format chunk that
        // ends at byte 36.
        byte[][] damaged =
        [
            [],
            "no sound at all"u8.ToArray(),
            good[..^1],
            good[..30],
            Wav("0100 0000 401F0000 007D0000 0200 1000", "0100"), // no channels
            Wav("5500 0100 401F0000 007D0000 0200 1000", "0100"), // a compressed kind
            Tone()[..200],
        ];

        foreach (var file in damaged)
        {
            var error = Assert.Throws<InvalidDataException>(() => Sound.FromFile("horn.wav", file));
            Assert.Contains("horn.wav", error.Message);
        }
    }

    private static byte[] Wav(string format, string data)
    {
        // The length of the data is written into one byte, so a case can have at most 255 bytes of
        // samples.
        var samples = Bytes(data);
        return
        [
            .. Bytes(Riff), .. "fmt "u8, 16, 0, 0, 0, .. Bytes(format),
            .. "LIST"u8, 3, 0, 0, 0, 1, 2, 3, 0, // an odd chunk is filled up to an even length
            .. "data"u8, (byte)samples.Length, 0, 0, 0, .. samples,
        ];
    }

    private static byte[] Bytes(string hex) => Convert.FromHexString(hex.Replace(" ", ""));

    /// <summary>
    /// The compiler fills in the path of this source file, so tone.ogg is found beside it and not
    /// in the build folder. The sources must therefore be present where the tests run.
    /// </summary>
    private static byte[] Tone([CallerFilePath] string here = "") =>
        File.ReadAllBytes(Path.Combine(Path.GetDirectoryName(here)!, "tone.ogg"));
}
