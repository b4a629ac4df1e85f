/*
 * Follows one guest through two starts of the game on the same data folder, to show that deck and
 * language outlast the program, and that signing out leads back to the login.
 */
namespace Play.Tests;

public class RoadTests
{
    [Fact]
    public void Guest_finds_his_deck_and_his_language_again_and_opens_one_game_at_a_time()
    {
        using var computer = new Computer("road");
        string deck;
        using (var game = computer.StartGame())
        {
            game.SignIn();
            // The first game is still open on this folder, so the second has to end with code 1
            // and this line.
            computer.ExpectRefusal("For a second player, name a folder of his own: --data FOLDER");
            game.Press("CityPanelTop/Options");
            game.Press("OptionsPanel/Languages/10"); // German
            game.PressEscape();
            game.ChangeDeck();
            deck = game.Ask("deck()");

            // ChangeDeck has closed its panel, so nothing is open and Escape brings up the
            // question whether to quit.
            game.PressEscape();
            game.Quit("QuitGame/Yes");
        }

        using (var game = computer.StartGame())
        {
            game.SignIn();
            Assert.Equal(deck, game.Ask("deck()"));
            Assert.Equal("Karten", game.Ask("shown('CityPanelBottom/Cards/Text'):Get('UILabel').text"));

            game.Press("CityPanelTop/Options");
            game.Press("OptionsPanel/SignOut");
            game.Press("QuestionPanel/Yes");
            game.Expect("LoginLobby/Play");
            game.Close();
        }
    }
}
