namespace Engine;

/// <summary>Stands in for a movie player: it shows the still picture that lies beside the movie.</summary>
public static class Movie
{
    /// <param name="file">Below the package folder. The picture has the same name and ends in .png.</param>
    /// <param name="endsOnTouch">A still picture has no end of its own; without a touch it is done at once.</param>
    public static IWaitable Play(string file, bool endsOnTouch = true)
    {
        var picture = Path.Combine(App.PackageFolder, Path.ChangeExtension(file, ".png"));
        var texture = endsOnTouch && File.Exists(picture) ? Texture.Decode(File.ReadAllBytes(picture)) : null;
        if (texture is not null)
            return new Node("Movie").Add<MovieScreen>().Show(texture);

        var done = new Request<bool>();
        done.Finish(true);
        return done;
    }
}
