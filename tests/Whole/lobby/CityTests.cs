/*
 * Checks that signing out returns to the login screen and clears the account, both by the options
 * menu and during a reconnect.
 */
namespace Whole.Tests;

public sealed class CityTests : WholeGame
{
    [Fact]
    public void A_player_signs_out_and_finds_his_account_again()
    {
        var id = Client.Instance.GlobalId;

        Click("CityPanelTop/Options");
        Click("OptionsPanel/SignOut");
        Click("QuestionPanel/Yes");
        Until(() => HeadlessGame.IsIn(SceneType.Login), "the login screen");
        Assert.Equal(-1, Client.Instance.GlobalId);

        Headless.GoToCity();
        Assert.Equal(id, Client.Instance.GlobalId);
    }

    [Fact]
    public void Who_signs_out_while_the_lobby_is_sought_stays_signed_out()
    {
        // Both calls run in one script, so the session closes while the reconnect attempt is still
        // open. That attempt must not sign the player in again.
        Own.Run("""
            include('Game.Network.Lobby').Reconnect()
            include('Game.Data.Session').Close()
            """);
        Until(() => HeadlessGame.IsIn(SceneType.Login), "the login screen");

        Assert.Equal(-1, Client.Instance.GlobalId);
        Assert.True(Lua("return G.attempt == nil").ToBoolean()); // so nothing more can come of it
    }
}
