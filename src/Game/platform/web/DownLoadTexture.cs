using System.Collections;

namespace Meridel;

/// <summary>Shows the picture of a player. It is fetched once and kept in a folder of that player.</summary>
public sealed class DownLoadTexture : Component
{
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
        _routine?.Stop();
        _routine = Run(ShowPicture());
    }

    /// <summary>The last name of the path.</summary>
    public string ParseImgName(string url)
    {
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

        if (ReadPicture(file) is { } known)
        {
            yield return null;

            Show(known);
            yield return null;

            callback?.Invoke(Node);
            yield break;
        }

        using var request = WebRequest.Get(url, MostBytes);
        yield return request;

        if (request.Error is not null || Decode(request.Bytes) is not { } picture)
        {
            Repo.LogError("下载图片失败 ！");
            yield break;
        }

        yield return null;

        Show(picture);
        callback?.Invoke(Node);
        Keep(picture, file);
    }

    // Address and id come from others: neither may lead to other files of this machine.
    private bool TryFindFile(out string file)
    {
        file = "";
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https"))
            return false;

        foreach (var c in userId)
        {
            if (!char.IsAsciiLetterOrDigit(c) && c is not ('-' or '_'))
                return false;
        }

        return SafePath.TryResolve(PathTool.PersistencePath_FBDown, $"{userId}/ImagesFB/{ParseImgName(url)}", out file);
    }

    // A file that is no picture is no use.
    private static Texture? ReadPicture(string file)
    {
        if (!File.Exists(file))
            return null;

        var picture = Decode(File.ReadAllBytes(file));
        if (picture is null)
            File.Delete(file);

        return picture;
    }

    private static Texture? Decode(byte[] file) =>
        Texture.Decode(file) is { Width: <= LargestSide, Height: <= LargestSide } picture ? picture : null;

    private static void Keep(Texture picture, string file)
    {
        try
        {
            AtomicFile.Write(file, picture.EncodePng());
        }
        catch (Exception e)
        {
            Repo.LogError("存储失败 ：" + e.Message);
        }
    }

    private void Show(Texture picture)
    {
        img?.Sprite = new Sprite(picture, new(0, 0, picture.Width, picture.Height), new(0.5f, 0.5f));
        _shown?.Destroy();
        _shown = picture;
    }
}
