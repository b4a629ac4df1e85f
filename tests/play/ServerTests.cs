/*
 * Lets the game start its own server, kills that server, and checks that the OK button brings back
 * one that can store a deck.
 */
namespace Play.Tests;

public class ServerTests
{
    [Fact]
    public void Game_brings_its_own_server_and_one_button_replaces_a_lost_one()
    {
        using var computer = new Computer("server", withServer: false);
        using var game = computer.StartGame();
        game.SignIn();

        computer.FindServer()!.Kill();
        game.Press("NetWorkBroken/Question/OK");
        game.ChangeDeck();
        game.Close();

        Wait.For(() => computer.FindServer() == null, "the end of the server");
    }
}
