/*
 * Asks for movies that have no movie file, to see what takes their place: a still picture that
 * waits for a touch, or an end at once.
 */
namespace Engine.Tests;

public sealed class MovieTests
{
    [Fact]
    public void The_still_picture_stays_until_a_touch()
    {
        using var world = new TestWorld();
        Directory.CreateDirectory(Path.Combine(App.PackageFolder, "StartMovie"));
        // Same folder and name as the movie, but a PNG: this is what gets shown in its stead.
        File.WriteAllBytes(Path.Combine(App.PackageFolder, "StartMovie", "Movie.png"), new Texture(8, 4).EncodePng());

        var movie = Movie.Play("StartMovie/Movie.mp4");
        world.Frame(3);
        Assert.False(movie.IsDone);

        world.Front.Input.Buttons[0] = true;
        world.Frame();
        Assert.True(movie.IsDone);
        Assert.Null(Scenes.Find("Movie"));
    }

    [Theory]
    [InlineData("StartMovie/Other.mp4", true)]
    [InlineData("StartMovie/Movie.mp4", false)]
    public void Without_picture_or_touch_it_is_done_at_once(string file, bool endsOnTouch)
    {
        using var world = new TestWorld();

        // IsDone is read without running a frame, so whoever waits for the movie loses no time.
        Assert.True(Movie.Play(file, endsOnTouch).IsDone);
    }
}
