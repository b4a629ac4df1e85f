/*
 * Runs DownLoadTexture against a local FileServer and watches three things: the widths given to
 * the callback, the requests the server saw and the copy kept on disk. The pictures differ in
 * width, 3 for face.png and 5 for other.png, so a width tells which one arrived. Show starts a
 * download that must succeed and waits for its callback; tests of failure wait for _hasFailed
 * instead, which the log handler sets. The kept copies outlive a test on disk, so the folder of
 * player-1 is deleted before and after each one.
 */
namespace Game.Tests;

public sealed class DownLoadTextureTests : TestGame
{
    private readonly FileServer _server = new();
    private readonly Node _node = new("Face");
    private readonly Picture _image;
    private readonly DownLoadTexture _loader;
    private readonly List<int> _shown = []; // widths, one for each call back
    /// <summary>
    /// Set by NoteError and polled between frames. It is volatile so that a write from another
    /// thread is seen as well.
    /// </summary>
    private volatile bool _hasFailed;

    public DownLoadTextureTests()
    {
        _image = _node.Add<Picture>();
        _loader = _node.Add<DownLoadTexture>();
        _server.Files["face.png"] = new Texture(3, 2).EncodePng();
        _server.Files["other.png"] = new Texture(5, 5).EncodePng();
        // A copy left by an earlier run would be shown without a request and spoil the counts.
        Delete();
        EngineLog.Written += NoteError;
    }

    public override void Dispose()
    {
        EngineLog.Written -= NoteError;
        _node.DestroyNow();
        _server.Dispose();
        Delete();
        base.Dispose();
    }

    [Fact]
    public void A_picture_that_is_too_large_is_refused_before_it_takes_memory()
    {
        // One pixel over the limit of 4096. At four bytes a pixel, 4097 x 1024 makes about 16.8
        // million bytes, so staying under 1 MiB (1 << 20) shows that the size was refused before
        // the pixels were unpacked.
        _server.Files["huge.png"] = new Texture(4097, 1024).EncodePng();
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Null(Texture.Decode(_server.Files["huge.png"], largestSide: 4096));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1 << 20); // its pixels are 16 MB

        _loader.StartFBDown(Url("huge.png"), "player-1", _ => Assert.Fail("it is too large"));
        FramesUntil(() => _hasFailed);

        ExpectError("下载图片失败");
    }

    [Fact]
    public void A_picture_is_fetched_once()
    {
        Show("face.png");
        Show("face.png");

        Assert.Equal([3, 3], _shown);
        // Two callbacks but one request: the second picture came from the kept copy.
        Assert.Equal(["face.png"], _server.Requests);
        Assert.True(File.Exists(Kept("face.png")));
    }

    [Fact]
    public void A_damaged_copy_is_fetched_again()
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Kept("face.png"))!);
        // This text is no PNG, so the width of 3 can only come from a new download.
        File.WriteAllText(Kept("face.png"), "half a pict");

        Show("face.png");

        Assert.Equal([3], _shown);
    }

    [Fact]
    public void The_newest_wish_counts()
    {
        _server.Faults["face.png"] = Fault.Silence;
        _loader.StartFBDown(Url("face.png"), "player-1", _ => Assert.Fail("the older picture came"));
        // Gives the first download a frame to begin before the second wish replaces it.
        Frame();

        Show("other.png");

        Assert.Equal([5], _shown);
    }

    [Fact]
    public void A_failed_download_leaves_the_picture_as_it_was()
    {
        Show("face.png");
        _loader.StartFBDown(Url("missing.png"), "player-1", _ => Assert.Fail("there is no such picture"));
        FramesUntil(() => _hasFailed);

        ExpectError("下载图片失败");
        Assert.Equal(3, _image.Sprite!.Texture.Width);
    }

    /// <summary>
    /// The first three cases have a bad user id, the next three an address whose last name is no
    /// plain file name, and the last one a scheme that is not for the web.
    /// </summary>
    [Theory]
    [InlineData("../../x", "http://127.0.0.1/face.png")]
    [InlineData("a/b", "http://127.0.0.1/face.png")]
    [InlineData("", "http://127.0.0.1/face.png")]
    [InlineData("player-1", "http://127.0.0.1/..")]
    [InlineData("player-1", "http://127.0.0.1/a/")]
    [InlineData("player-1", "http://127.0.0.1/a\\..\\b.png")]
    [InlineData("player-1", "file:///etc/face.png")]
    public void Names_from_others_lead_to_no_other_file(string userId, string url)
    {
        _loader.StartFBDown(url, userId, null);

        ExpectError("is not allowed");
    }

    [Theory]
    [InlineData("https://host/a/b.png?size=50/60", "b.png")]
    [InlineData("b.png", "b.png")]
    public void A_picture_has_the_last_name_of_its_path(string url, string name) => Assert.Equal(name, _loader.ParseImgName(url));

    private string Url(string name) => $"{_server.Address}/any/{name}";

    /// <summary>
    /// Must match the place where the loader keeps its copies, since tests look for a file here and
    /// also plant a damaged one.
    /// </summary>
    private static string Kept(string name) => Path.Combine(PathTool.PersistencePath_FBDown, "player-1", "ImagesFB", name);

    private static void Delete()
    {
        if (Directory.Exists(Path.Combine(PathTool.PersistencePath_FBDown, "player-1")))
            Directory.Delete(Path.Combine(PathTool.PersistencePath_FBDown, "player-1"), recursive: true);
    }

    /// <summary>
    /// Uses |= so that a later message of another kind does not clear the flag.
    /// </summary>
    private void NoteError(LogKind kind, string text, string stack) => _hasFailed |= kind == LogKind.Error;

    private void Show(string name)
    {
        // Waits for one entry more than before, so a second Show in the same test is not satisfied
        // by the entry of the first.
        var before = _shown.Count;
        _loader.StartFBDown(Url(name), "player-1", node => _shown.Add(node.Get<Picture>()!.Sprite!.Texture.Width));
        FramesUntil(() => _shown.Count > before);
    }
}
