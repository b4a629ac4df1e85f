/*
 * Covers loading of sprites by name, their shared cache and release, colour fades and frame
 * animation. The constructor registers two loose textures and one bundle, then starts the loader;
 * setting a name on an image starts a load that ends in a later frame, with a transparent sprite
 * shown until then. RunUntil therefore drives frames until a condition holds. The sprite cache is
 * static, so Dispose empties it and builds a new pool after the images are destroyed.
 */
namespace Game.Tests;

public class UIImageTests : BundleTest
{
    private readonly Node _root = new("Panel");

    public UIImageTests()
    {
        // The textures differ in size, so a width of 4, 2 or 8 tells which one was loaded. The
        // paths are in lower case although the images ask for "Textures/Cards".
        Add("textures/cards/pikeman.png", new Texture(4, 2).EncodePng());
        Add("textures/cards/archer.png", new Texture(2, 2).EncodePng());
        Write("icons.bundle", ("textures/icons/cog.png", new Texture(8, 8).EncodePng()));
        Start();
    }

    public override void Dispose()
    {
        // The order matters: the images go first, then the sprites they showed, then the pool,
        // which Init sets up again for the next test.
        _root.DestroyNow();
        UISprite.Release();
        NewPool.UISprite!.Destroy();
        NewPool.Init();
        base.Dispose();
    }

    private UIImage Image()
    {
        var image = new Node("Image", _root).Add<UIImage>();
        image.imagePath = "Textures/Cards";
        return image;
    }

    private static Sprite? Shown(UIImage image) => image.Node.Get<Picture>()!.Sprite;

    /// <summary>
    /// Tells a real sprite from the placeholder by name. The image must already show one of the
    /// two, since a null sprite throws here.
    /// </summary>
    private static bool IsLoaded(UIImage image) => Shown(image)!.Name != "SharedTransparentSprite";

    [Fact]
    public void A_picture_is_loaded_once_and_shown_by_all_who_ask()
    {
        var (first, second, late) = (Image(), Image(), Image());
        first.TextureName = "pikeman";
        second.TextureName = "pikeman";
        Assert.False(IsLoaded(first));

        RunUntil(() => IsLoaded(first));
        // No frame runs after this line, so a picture already loaded has to be shown at once.
        late.TextureName = "pikeman";

        Assert.Equal((4, 2), (Shown(first)!.Area.Width, Shown(first)!.Area.Height));
        Assert.Same(Shown(first), Shown(second));
        Assert.Same(Shown(first), Shown(late));
    }

    [Fact]
    public void A_picture_that_comes_late_does_not_replace_a_newer_one()
    {
        var image = Image();
        var told = new List<string?>();
        image.OnLoadOK = sprite => told.Add(sprite?.Texture.Name);
        image.TextureName = "pikeman";
        // The pending request for pikeman is overtaken by one with another folder and bundle;
        // OnLoadOK must report the new picture alone.
        image.imagePath = "Textures/Icons";
        image.imagePackagePath = "icons.bundle";
        image.SpriteName = "cog";
        var other = Image();
        other.TextureName = "archer";
        other.SetSprite(null);

        // These two ask for the overtaken pictures. Once they show them, the late loads have
        // surely ended and had their chance to overwrite image and other.
        var (pikeman, archer) = (Image(), Image());
        (pikeman.TextureName, archer.TextureName) = ("pikeman", "archer");
        RunUntil(() => IsLoaded(image) && IsLoaded(pikeman) && IsLoaded(archer));

        Assert.Equal(8, Shown(image)!.Area.Width);
        Assert.Single(told);
        Assert.False(IsLoaded(other));
    }

    [Fact]
    public void A_missing_picture_leaves_the_image_transparent_and_can_be_asked_for_again()
    {
        var (image, other) = (Image(), Image());
        var answers = 0;
        // A real sprite would add 100, so the counter reaches 1 and then 2 only through answers of
        // null.
        image.OnLoadOK = sprite => answers += sprite is null ? 1 : 100;
        image.TextureName = "nobody";
        other.TextureName = "nobody";
        RunUntil(() => answers == 1);
        ExpectError("Load game object asset bundle failed");
        ExpectError("Loading sprite finished, but got null sprite! spriteName :Textures/Cards/nobody.png");

        // The name is the same as before, so neither the setter nor the cache may treat the failed
        // request as done.
        image.TextureName = "nobody";
        RunUntil(() => answers == 2);
        ExpectError("Load game object asset bundle failed");
        Assert.False(IsLoaded(image));
    }

    [Fact]
    public void Only_persistent_pictures_outlive_a_scene()
    {
        var (kept, dropped) = (Image(), Image());
        // The path is given without an extension here and with ".png" further down; both must mean
        // the same sprite.
        UISprite.SetSpritePersistent("Textures/Cards/pikeman", true);
        kept.TextureName = "pikeman";
        dropped.TextureName = "archer";
        RunUntil(() => IsLoaded(kept) && IsLoaded(dropped));

        UISprite.Release();
        // The released sprites are looked at after a frame has passed.
        Frame();
        Assert.Equal((true, false), (Shown(kept).Exists(), Shown(dropped).Exists()));

        dropped.TextureName = "archer";
        RunUntil(() => IsLoaded(dropped));
        UISprite.SetSpritePersistent("Textures/Cards/pikeman.png", false);
        UISprite.Release();
        Frame();
        Assert.False(Shown(kept).Exists());
    }

    [Fact]
    public void A_fade_ends_at_its_colour()
    {
        var image = Image();
        image.SetDefaultSprite();
        var picture = image.Node.Get<Picture>()!;
        picture.Color = Color.Black;

        image.SetColor(Color.White, 0.33f);
        // A frame lasts 0.033 s, so five cover 0.165 s of 0.33 s, half the way. Six more overshoot
        // the end, and the colour must still be exactly the target.
        Frame(5);
        Assert.Equal(0.5f, picture.Color.R, 0.001f);
        Frame(6);
        Assert.Equal(Color.White, picture.Color);

        // A duration of zero applies the colour within the call, with no frame and no division by
        // zero.
        image.SetColor(Color.Clear, 0);
        Assert.Equal(Color.Clear, picture.Color);
    }

    [Fact]
    public void An_animation_without_a_loop_stops_after_its_last_picture()
    {
        var node = new Node("Fire", _root);
        var picture = node.Add<Picture>();
        var fire = node.Add<UISpriteAnimation>();
        fire.Rewind(); // nothing to show yet
        fire.SpriteFrames = [Wide(1), Wide(2), Wide(3)];

        fire.Rewind();
        var shown = new List<int>();
        for (var i = 0; i < 30; i++)
        {
            // Samples fall at frames 0, 7, 14, 21 and 28, before the frame runs, so the first
            // shows what Rewind itself set. Seven frames are 0.231 s against 0.2 s a picture, so
            // the samples at 0.231 s and 0.462 s meet the second and third.
            if (i % 7 == 0)
                shown.Add((int)picture.Sprite!.Area.Width);

            Frame();
        }

        Assert.Equal([1, 2, 3, 3, 3], shown); // five a second: each seventh frame
        Assert.False(fire.IsPlaying);

        // The width serves as the number of the picture.
        static Sprite Wide(int width) => new(new Texture(4, 4), new Rect(0, 0, width, 1), default);
    }
}
