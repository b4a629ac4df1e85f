/*
 * Plays small movies made in memory through Movie.Play and feeds cut and altered ones to
 * MovieFile. Sample builds three pictures of one colour each with 0.3 s of sound, and Play writes
 * the bytes into the package folder before it starts them. The movie's clock moves by the seconds
 * given to _world.Frame, so a test decides exactly which picture is due. Pictures arrive from
 * another thread, so frames of zero seconds are run until the expected one shows.
 */
using System.Buffers.Binary;

namespace Engine.Tests;

public sealed class MovieTests : IDisposable
{
    /// <summary>
    /// Hides System.IO.File within this class, which is why Play has to write that name in full.
    /// </summary>
    private const string File = "StartMovie/Movie.mp4";
    private const float PictureLength = 0.1f;

    private static readonly Color[] Colors = [new(1, 0, 0), new(0, 1, 0), new(0, 0, 1)];

    private readonly TestWorld _world = new();

    /// <summary>
    /// Reads the pixel in the middle of the 8 by 4 picture. Without a Movie node the ?. skips the
    /// whole chain and gives null.
    /// </summary>
    private static Color? Shown => Scenes.Find("Movie")?.Find("Picture")!.Get<Picture>()!.Sprite!.Texture.Get(4, 2);

    public void Dispose() => _world.Dispose();

    [Fact]
    public void Pictures_and_sound_play_to_the_end()
    {
        var tape = _world.Front.Sound!.Tape = [];
        var movie = Play(Sample());

        _world.Frame(seconds: 0); // it begins
        // Half a picture ahead, each later step lands in the middle of a picture (0.05, 0.15, 0.25
        // s) and not on a border where rounding would decide. The last step reaches 0.35 s, past
        // the end at 0.3 s.
        _world.Frame(seconds: PictureLength / 2);
        foreach (var color in Colors)
        {
            Patience.Until(() => Shown == color, () => _world.Frame(seconds: 0)); // it is decoded on another thread
            Assert.False(movie.IsDone);
            _world.Frame(seconds: PictureLength);
        }

        Assert.True(movie.IsDone);
        Assert.Null(Scenes.Find("Movie"));
        // Sample fills the sound with 16383 of 32767, which is about 0.5.
        Assert.Equal(0.5f, tape[48000 / 10], 0.01f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Any_key_or_touch_ends_it(bool byKey)
    {
        var movie = Play(Sample());
        _world.Frame(seconds: 0);
        Assert.False(movie.IsDone);

        _world.Front.Input.Keys[(int)Key.Q] = byKey;
        _world.Front.Input.Buttons[0] = !byKey;
        _world.Frame(seconds: 0);

        Assert.True(movie.IsDone);
    }

    [Fact]
    public void What_cannot_be_played_is_over_at_once()
    {
        Assert.True(Movie.Play(File).IsDone); // there is none
        Assert.True(Play("no movie"u8.ToArray()).IsDone);
        Assert.True(Play(MovieWriter.Write([[1, 2, 3]], "webp", 8, 4, 100, [], 24000)).IsDone);
    }

    [Fact]
    public void No_number_in_the_file_is_trusted()
    {
        var movie = Sample();
        // In an MP4 file the four bytes of a box's size stand before its type, so the damage
        // begins with the size of moov.
        var head = movie.AsSpan().IndexOf("moov"u8) - 4;
        for (var at = head; at < movie.Length; at++)
        {
            Read(movie[..at]);
            foreach (var number in (int[])[0, 1, int.MaxValue, int.MinValue, -1])
            {
                var damaged = movie.ToArray();
                // Four bytes are written, so the last three positions are moved back to stay
                // inside the array.
                BinaryPrimitives.WriteInt32BigEndian(damaged.AsSpan(Math.Min(at, movie.Length - 4)), number);
                Read(damaged);
            }
        }

        static void Read(byte[] file)
        {
            // Only InvalidDataException is accepted; another one, such as an index out of range,
            // escapes and fails the test.
            try
            {
                var read = new MovieFile(file);
                for (var i = 0; i < read.PictureCount; i++)
                    _ = read.PictureAt(i).Length;
            }
            catch (InvalidDataException)
            {
                // as it should be
            }
        }
    }

    private static byte[] Sample()
    {
        var pictures = Array.ConvertAll(Colors, color =>
        {
            var picture = new Texture(8, 4);
            for (var i = 0; i < 32; i++)
                picture.Set(i % 8, i / 8, color);

            return picture.EncodePng();
        });
        // Two values for each of 24000 × 0.3 = 7200 moments, as long as the three pictures
        // together.
        var samples = new short[2 * 24000 * 3 / 10];
        Array.Fill(samples, (short)(short.MaxValue / 2));
        return MovieWriter.Write(pictures, "png ", 8, 4, (int)(PictureLength * 1000), samples, 24000);
    }

    private static IWaitable Play(byte[] file)
    {
        var path = Path.Combine(App.PackageFolder, File);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        System.IO.File.WriteAllBytes(path, file);
        return Movie.Play(File);
    }
}
