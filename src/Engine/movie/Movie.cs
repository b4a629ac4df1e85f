namespace Engine;

/// <summary>Plays a film over everything else.</summary>
public static class Movie
{
    private const int LongestFile = 64 << 20, LargestSide = 4096;

    /// <summary>Done at its end, at the first touch or key, or at once when it cannot be played.</summary>
    /// <param name="file">Below the package folder.</param>
    public static IWaitable Play(string file)
    {
        try
        {
            var path = Path.Combine(App.PackageFolder, file);
            if (new FileInfo(path).Length > LongestFile)
                throw new InvalidDataException($"it has more than {LongestFile} bytes");

            var movie = new MovieFile(File.ReadAllBytes(path));
            var first = Texture.Decode(movie.PictureAt(0), LargestSide) ?? throw new InvalidDataException("its pictures cannot be read");
            return new Node("Movie").Add<MovieScreen>().Show(movie, first.Width, first.Height);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            EngineLog.Write(LogKind.Warning, $"{file} not played: {e.Message}");
            var done = new Request<bool>();
            done.Finish(true);
            return done;
        }
    }
}
