/*
 * Checks how the battlefield is framed and dressed. One test projects points of the ground and the
 * base roofs through the main camera at three screen sizes; the other spawns a keep for a player
 * with two skins and reads which scenery nodes show on each half. Front.ScreenSize outlives the
 * battle, so the first test puts it back in a finally block.
 */
namespace Whole.Tests;

public sealed class MeadowTests : WholeGame
{
    [Theory]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    [InlineData(1560, 720)]
    public void Both_bases_and_all_between_them_are_in_view_above_the_hand(int width, int height)
    {
        // At a height of 768 the points must fall between about 181 and 704 pixels.
        const float Hand = 170 / 720f, Clock = 60 / 720f; // shares of the screen's height
        var usual = Front.ScreenSize;
        using var battle = TestBattle.Start();
        try
        {
            Front.ScreenSize = new Vector2(width, height);
            Frame(2);

            // The corners of the drop area as far as the bases' middles, and the backs of the bases' roofs.
            Vector3[] points = [new(-8, 0, 20), new(-8, 0, -20), new(8, 0, 22), new(8, 0, -22), new(0, 4, 21.5f), new(0, 4, -21.5f)];
            Assert.All(points.Select(Camera.Main!.ToScreen), point =>
            {
                Assert.InRange(point.X, 0, width);
                Assert.InRange(point.Y / height, Hand, 1 - Clock);
            });
        }
        finally
        {
            Front.ScreenSize = usual;
        }
    }

    [Fact]
    public void A_keep_with_its_flag_dresses_its_own_half()
    {
        using var battle = TestBattle.Start();
        battle.LocalPlayer.AddSkin(809);
        battle.LocalPlayer.AddSkin(810);

        var keep = battle.Spawn(0, 801, 0, 20);
        battle.Run(2);

        Assert.StartsWith("keep", keep.Name);
        Assert.True(Scenes.Find("flag(Clone)")?.Get<ClipPlayer>()!.IsPlaying("Idle"));
        Assert.Equal([-1], HalvesOf("Workaday"));
        Assert.Equal([1], HalvesOf("Festive"));
    }

    /// <summary>The signs of z where children of the node show.</summary>
    private static int[] HalvesOf(string path)
    {
        var node = Scenes.Find(path)!;
        // Distinct keeps the order of the children, so [-1] means that all visible ones lie at
        // negative z; with none visible the result is empty.
        var shown = Enumerable.Range(0, node.ChildCount).Select(node.Child).Where(child => child.Active);
        return [.. shown.Select(child => MathF.Sign(child.Position.Z)).Distinct()];
    }
}
