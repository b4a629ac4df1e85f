namespace Game.Tests;

public class GlobalManagerTests : TestGame
{
    [Fact]
    public void A_second_game_destroys_itself()
    {
        var first = Meridel.Game.Instance!;

        var second = new Node("Game").Add<Meridel.Game>();
        ExpectError("Duplicate Game(2).");
        Frame();

        Assert.False(second.Exists());
        Assert.True(first.IsValid);
        Assert.Same(first, Meridel.Game.Instance);
    }
}
