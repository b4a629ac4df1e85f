/*
 * Checks by connecting to the server's port that the server comes with the game and goes after it.
 */
using System.Net.Sockets;

namespace Play.Tests;

public class StartTests
{
    [Fact]
    public void Game_brings_its_own_server_which_ends_soon_after_it()
    {
        using var computer = new Computer("start", withServer: false);
        using var game = computer.StartGame();
        game.ExpectPicture();
        Wait.For(() => IsOpen(computer.ServerPort), "the server", static () => { });

        game.Close();

        Wait.For(() => !IsOpen(computer.ServerPort), "the end of the server", static () => { });
    }

    /// <summary>
    /// Only a connection that is made counts as open; a refused one throws and gives false.
    /// </summary>
    private static bool IsOpen(int port)
    {
        try
        {
            using var client = new TcpClient("127.0.0.1", port);
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }
}
