/*
 * Shows a player's picture from the kept file or, without one, from its address. StartFBDown
 * stores the request and starts ShowPicture, which has TryFindFile check the address and id, tries
 * ReadPicture and only then downloads. Reading and decoding run in tasks while the routine waits
 * frame by frame, and showing and calling back happen in the routine itself. The component owns
 * the texture it shows and destroys it when another takes its place or when it is itself
 * destroyed.
 */
using System.Collections;

namespace Meridel;

/// <summary>Shows the picture of a player. It is fetched once and kept in a folder of that player.</summary>
public sealed class DownLoadTexture : Component
{
    /// <summary>
    /// 8 &lt;&lt; 20 is 8 × 1,048,576 = 8,388,608 bytes, the limit for a download. The side is the
    /// limit given to the decoder.
    /// </summary>
    private const int MostBytes = 8 << 20, LargestSide = 4096;

    private Picture? img;
    private Texture? _shown;
    private Routine? _routine;
    private string url = "", userId = "";
    private CallBack? callback;

    /// <summary>The picture is shown.</summary>
    public delegate void CallBack(Node go);

    /// <summary>What was asked for before is forgotten.</summary>
    public void StartFBDown(string url, string userId, CallBack? callback)
    {
        (this.url, this.userId, this.callback) = (url, userId, callback);
        // The routine reads the shared fields as it goes, so an earlier one must end here, or it
        // would go on with the new address and callback.
        _routine?.Stop();
        _routine = Run(ShowPicture());
    }

    /// <summary>The last name of the path.</summary>
    public string ParseImgName(string url)
    {
        // "/a/b.jpg?w=50" gives "b.jpg". Without a slash LastIndexOf gives -1 and the whole text
        // is kept; a slash at the end gives an empty name.
        var path = url.Split('?')[0];
        return path[(path.LastIndexOf('/') + 1)..];
    }

    protected override void OnStarted() => img = Node.Get<Picture>();

    protected override void OnDestroyed() => _shown?.Destroy();

    private IEnumerator ShowPicture()
    {
        if (!TryFindFile(out var file))
        {
            Repo.LogError($"Picture of player {userId} not shown, id or address is not allowed: {url}");
            yield break;
        }

        // Decoding the largest picture takes a second.
        var reading = Task.Run(() => ReadPicture(file));
        do
            yield return null;
        while (!reading.IsCompleted);

        // The task is complete, so this does not block. An exception from the reading is thrown
        // again here.
        if (reading.GetAwaiter().GetResult() is { } known)
        {
            Show(known);
            yield return null;

            callback?.Invoke(Node);
            yield break;
        }

        using var request = OwnFolders.Request(url, MostBytes);
        yield return request;

        var bytes = request.Bytes; // none after an error
        // The PNG for the file is made in the same task, to keep that work off the frame as well.
        // Bytes that are no picture give a pair of nulls, which the test below catches.
        var decoding = Task.Run(() => Decode(bytes) is { } decoded ? (decoded, decoded.EncodePng()) : default);
        do
            yield return null;
        while (!decoding.IsCompleted);

        if (decoding.GetAwaiter().GetResult() is not ({ } picture, var png))
        {
            Repo.LogError("下载图片失败 ！");
            yield break;
        }

        Show(picture);
        callback?.Invoke(Node);
        // Comes last, so that a failed write costs neither the display nor the callback. The file
        // holds PNG data whatever ending its name has.
        Keep(png, file);
    }

    // Address and id come from others: neither may lead to other files of this machine.
    private bool TryFindFile(out string file)
    {
        file = "";
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https"))
            return false;

        // Dots and slashes are refused, so an id such as "../x" cannot climb out of the folder.
        foreach (var c in userId)
        {
            if (!char.IsAsciiLetterOrDigit(c) && c is not ('-' or '_'))
                return false;
        }

        // Player "42" and "b.jpg" give "42/ImagesFB/b.jpg" below the download folder. The query is
        // no part of the name, so the same picture with another query finds the kept file.
        return SafePath.TryResolve(PathTool.PersistencePath_FBDown, $"{userId}/ImagesFB/{ParseImgName(url)}", out file);
    }

    // A file that is no picture is no use.
    private static Texture? ReadPicture(string file)
    {
        file = OwnFolders.Writable(file);
        if (!File.Exists(file))
            return null;

        var picture = Decode(File.ReadAllBytes(file));
        // Deleted so that it is not tried again. The null makes the caller download the picture
        // anew.
        if (picture is null)
            File.Delete(file);

        return picture;
    }

    private static Texture? Decode(byte[] file) => file.Length == 0 ? null : Texture.Decode(file, LargestSide);

    private static void Keep(byte[] png, string file)
    {
        try
        {
            AtomicFile.Write(OwnFolders.Replaceable(file), png);
        }
        catch (Exception e)
        {
            Repo.LogError("存储失败 ：" + e.Message);
        }
    }

    private void Show(Texture picture)
    {
        // The new sprite is set before the old texture is destroyed, so the display does not point
        // to a destroyed one in between.
        img?.Sprite = new Sprite(picture, new(0, 0, picture.Width, picture.Height), new(0.5f, 0.5f));
        _shown?.Destroy();
        _shown = picture;
    }
}
