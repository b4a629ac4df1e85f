/*
 * Walks a new player through the tutorial that his first fight opens, doing each step when the
 * guide shows it, up to the victory and its reward.
 */
namespace Play.Tests;

public class TutorialTests
{
    private const int Won = 1;

    [Fact]
    public void A_new_player_is_led_to_his_first_victory()
    {
        using var computer = new Computer("tutorial");
        using var game = computer.StartGame();
        game.SignIn();
        game.Press("CityPanelBottom/Fight");

        game.Expect("GuidePanel/Mask");
        game.Press("UIBattleScene/Hand/Card101");
        game.Click(Place.Parse(game.Ask("middleOf('GuidePanel/Hole')")));
        // births() has to name unit 101, which shows that the two clicks have really played the
        // card.
        game.Until("string.find(births(), '=101')");

        game.Until("shown('GuidePanel/Arrow') and not shown('GuidePanel/Mask')");
        game.Drag(game.PlaceOf("UIBattleScene/Hand/Card111"), game.GroundAt(0, 8));
        game.Until("string.find(births(), '=111')");

        game.PlayCard(2, 8);
        game.Photograph("at the fort");
        game.AttackUntil("shown('GuidePanel/Next')", 2, 8);

        game.Press("GuidePanel/Next");
        Assert.Equal(Won, game.AwaitResult());
        game.Press("ResultPanel/Back");
        game.Expect("CityPanelBottom/Fight");
        // Either sign is enough, so a victory that raises the level passes even with Exp at 0.
        Assert.True(game.Is("Client.Instance.Exp > 0 or Client.Instance.Level > 1"));
        game.Close();
    }
}
