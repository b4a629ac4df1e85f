/*
 * Checks the helpers of Utility one by one: names of bundles, bits, text forms, searches among
 * nodes, and pictures on screen and on disk. The tests share only a fresh TestWorld, which also
 * holds the log lines they expect. Those that work with files write a picture first, call
 * ChangeImageSize and read the file again.
 */
namespace Game.Tests;

public sealed class UtilityTests : IDisposable
{
    private readonly TestWorld _world = new();

    public void Dispose() => _world.Dispose();

    [Theory]
    [InlineData("https://server/AssetBundle/ui/main", "ui/main")]
    [InlineData("ui/main", "ui/main")]
    [InlineData(null, "")]
    public void A_bundle_is_named_from_its_folder_on(string? path, string expected) => Assert.Equal(expected, Utility.ABPath(path));

    [Fact]
    public void A_picture_shows_what_a_camera_sees()
    {
        var (picture, camera) = (new Node("Picture").Add<Picture>(), new Node("Camera").Add<Camera>());
        picture.Sprite = new Sprite(new Texture(4, 4), new(0, 0, 4, 4), default);

        Utility.SetImgCameraRender(picture, camera);

        Assert.NotNull(camera.Target);
        // The material must show the very target that the camera draws into, not merely some
        // texture.
        Assert.Same(camera.Target, picture.Material?.MainTexture);
        Assert.Null(picture.Sprite); // which would cover it
    }

    [Theory]
    [InlineData(5, 1, true)]
    [InlineData(5, 2, false)]
    [InlineData(5, 3, true)]
    [InlineData(-1, 31, true)]
    [InlineData(-1, 32, false)]
    [InlineData(-1, 0, false)]
    public void Bits_count_from_one(int value, int bit, bool expected) => Assert.Equal(expected, Utility.BinaryAndOP(value, bit));

    [Fact]
    public void Numbers_and_texts_have_the_forms_that_servers_know()
    {
        // The highest byte comes first: C0 is 192 and A8 is 168. The number is above int.MaxValue,
        // so the cast needs unchecked.
        Assert.Equal("192.168.0.1", Utility.IPIntToString(unchecked((int)0xC0A80001)));
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", Utility.GetMd5Hash("abc"));
        // The last text is a whole number but larger than an int can hold, so it is refused like
        // the fraction and the empty text.
        string[] texts = ["12", "-7", "1.5", "", "3000000000"];
        Assert.Equal([true, true, false, false, false], texts.Select(Utility.LuaStingConvertToInt));
    }

    [Fact]
    public void Scripts_find_what_lies_below_an_inactive_panel()
    {
        var panel = new Node("Panel") { Active = false };
        var button = new Node("B", new Node("A", panel)).Add<Button>();

        Assert.Same(button, Utility.FindUIButton(panel, "A/B"));
        Assert.Same(panel, Utility.FindGO(panel, ""));
        // A path begins at the given node, and B is not its direct child, so there is no search at
        // greater depth.
        Assert.Null(Utility.FindUIButton(panel, "B"));
        Assert.Null(Utility.FindUIButton(null, "A/B"));
        Assert.Equal("A/B", Utility.GetPathName(button.Node, panel));
        Assert.Equal("Panel/A/B", Utility.objectName(button.Node));
    }

    [Theory]
    [InlineData(4, 6, 2, 3)]
    [InlineData(3, 1, 1, 1)]
    public void A_saved_picture_is_halved(int width, int height, int newWidth, int newHeight)
    {
        var file = Path.Combine(App.LiveFolder, "shot.png");
        File.WriteAllBytes(file, new Texture(width, height).EncodePng());

        Utility.ChangeImageSize(file);

        var half = Texture.Decode(File.ReadAllBytes(file))!;
        Assert.Equal((newWidth, newHeight), (half.Width, half.Height));
    }

    [Fact]
    public void Pictures_outside_the_live_folder_are_left_alone()
    {
        var file = Path.Combine(App.PersistentFolder, "shot.png");
        var picture = new Texture(4, 4).EncodePng();
        File.WriteAllBytes(file, picture);

        Utility.ChangeImageSize(file);
        _world.ExpectError("No picture can lie here");

        // The bytes are compared, so even writing the same picture anew in another encoding would
        // be noticed.
        Assert.Equal(picture, File.ReadAllBytes(file));
    }
}
