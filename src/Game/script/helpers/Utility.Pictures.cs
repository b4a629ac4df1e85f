/*
 * Saves the screen as PNG, halves saved pictures, downloads pictures and shows saved ones as
 * sprites. Saved files are read through ReadPicture, which tests the path with IsLive before it
 * decodes the bytes. ChangeImageSize passes the decoded texture to Halve, which asks Sample for
 * each new pixel, and writes the result over the same file. Textures needed only for such a step
 * are destroyed after it, while one that is shown lives on in its sprite.
 */
namespace Meridel;

// Screenshots and pictures from the net. Scripts name the files: all of them lie in the folder of live data.
public static partial class Utility
{
    /// <summary>
    /// 16 &lt;&lt; 20 is 16,777,216; DownloadPicture hands it to Fetch as the limit.
    /// </summary>
    private const long LargestPicture = 16 << 20;

    /// <summary>
    /// Join keeps the folder in front even when the name begins with a slash, where Combine would
    /// drop the folder.
    /// </summary>
    public static string GetCaptureFile(string? fileName) => fileName is null ? "" : Path.Join(PathTool.PersistencePath_Capture, fileName);

    /// <summary>Saves what the screen shows.</summary>
    public static void CaptureByEngine(string fileName)
    {
        if (!IsLive(fileName))
            return;

        var (width, height) = ((int)App.ScreenSize.X, (int)App.ScreenSize.Y);
        var picture = new Texture(width, height);
        picture.Capture(new(0, 0, width, height));
        File.WriteAllBytes(OwnFolders.Writable(fileName), picture.EncodePng());
        picture.Destroy();
    }

    /// <summary>Makes a saved picture half as large.</summary>
    public static void ChangeImageSize(string fileName)
    {
        if (ReadPicture(fileName) is not { } picture)
            return;

        var half = Halve(picture);
        File.WriteAllBytes(OwnFolders.Writable(fileName), half.EncodePng());
        picture.Destroy();
        half.Destroy();
    }

    public static void DownloadPicture(
        string url, string strSave,
        ResourceDownloadManager.OnUpdateDownloadProgress? cProgress, ResourceDownloadManager.OnFinishDownload? cFinish)
    {
        if (Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "http" or "https")
        {
            Game.Instance!.Run(ResourceDownloadManager.Instance.Fetch(url, strSave, 1, 1, cProgress, cFinish, LargestPicture));
            return;
        }

        Repo.LogError($"Picture not downloaded, this is no web address: {url}");
        // Reports the failure through the callback too, so a script that waits for the end is not
        // left waiting.
        cFinish?.Invoke(url, strSave, "No web address", false);
    }

    /// <param name="url">Where the picture was saved.</param>
    public static void SetPictureFromDownload(Picture image, string url) => DownLoadPicture(image, url);

    private static void DownLoadPicture(Picture image, string url)
    {
        // The texture is not destroyed here, because the new sprite draws from it. When nothing
        // could be decoded, the picture keeps its old sprite.
        if (ReadPicture(url) is { } picture)
            image.Sprite = new Sprite(picture, new(0, 0, picture.Width, picture.Height), new(0.5f, 0.5f));
    }

    /// <summary>
    /// Null for a path outside the live folder or for bytes that do not decode; a missing file
    /// throws instead. The caller owns the texture.
    /// </summary>
    private static Texture? ReadPicture(string path)
    {
        if (!IsLive(path))
            return null;

        var picture = Texture.Decode(File.ReadAllBytes(OwnFolders.Readable(path)));
        if (picture is null)
            Repo.LogError("Can not load capture image!");

        return picture;
    }

    private static Texture Halve(Texture picture)
    {
        // Halves are rounded down but stay at least 1, so 5 by 1 becomes 2 by 1.
        var half = new Texture(Math.Max(picture.Width / 2, 1), Math.Max(picture.Height / 2, 1));
        for (var y = 0; y < half.Height; y++)
        {
            for (var x = 0; x < half.Width; x++)
                half.Set(x, y, Sample(picture, Share(x, half.Width), Share(y, half.Height)));
        }

        return half;

        // From edge to edge; a single row takes the middle.
        static float Share(int place, int count) => count == 1 ? 0.5f : place / (count - 1f);
    }

    // Between the four pixels around the place.
    private static Color Sample(Texture picture, float u, float v)
    {
        // Shares become places between pixels. Halving a width of 8 gives 4 columns; column 1 has
        // the share 1/3, so x is about 2.33 and the colour is two thirds of pixel 2 and one third
        // of pixel 3.
        var (x, y) = (u * (picture.Width - 1), v * (picture.Height - 1));
        var (left, low) = ((int)x, (int)y);
        // On the last column or row the next pixel would lie outside, so the edge pixel is taken
        // twice.
        var (right, high) = (Math.Min(left + 1, picture.Width - 1), Math.Min(low + 1, picture.Height - 1));
        return Mix(
            Mix(picture.Get(left, low), picture.Get(right, low), x - left),
            Mix(picture.Get(left, high), picture.Get(right, high), x - left),
            y - low);
    }

    private static Color Mix(Color a, Color b, float share) => new(
        float.Lerp(a.R, b.R, share), float.Lerp(a.G, b.G, share), float.Lerp(a.B, b.B, share), float.Lerp(a.A, b.A, share));

    /// <summary>
    /// Logs a refused path itself, so callers only have to return.
    /// </summary>
    private static bool IsLive(string path)
    {
        if (SafePath.IsInside(App.LiveFolder, path))
            return true;

        Repo.LogError($"No picture can lie here: {path}");
        return false;
    }
}
