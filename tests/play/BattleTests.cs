/*
 * Plays whole battles in the real game program and judges them by what the game answers in Lua.
 * One test compares a fight against the computer with its replay, by outcome and by the births()
 * text. The other keeps two games in one battle while one of them is halted, killed and started
 * again.
 */
namespace Play.Tests;

public class BattleTests
{
    private const int Won = 1, Lost = 2;

    [Fact]
    public void A_battle_against_the_computer_ends_as_its_replay_does()
    {
        using var computer = new Computer("computer", battleSeconds: 30);
        using var game = computer.StartGame();
        game.SignIn();
        game.ChooseOpponent("Computer");
        game.AwaitFight();

        game.PlayCard(3, 15);
        game.Until("birthsOf(1) > 3"); // more than base and towers: the computer plays, too
        game.Photograph("fight");
        var outcome = game.AwaitResult();
        var births = game.Ask("births()");
        // The panel has to go before the replay starts: AwaitResult only looks for this button,
        // and would take the old result for the new one.
        game.Press("ResultPanel/Back");

        game.Press("CityPanelBottom/Replays");
        game.Press("ReplayPanel/Watch");
        game.Until("RecPlay.Instance.IsPlaying and Room.HasCombat()");
        game.Photograph("replay");

        Assert.Equal(outcome, game.AwaitResult());
        Assert.Equal(births, game.Ask("births()"));
        game.Press("ResultPanel/Back");
        game.Expect("CityPanelBottom/Fight");
        game.Close();
    }

    [Fact]
    public void Two_windows_fight_one_battle_through_a_halt_and_a_crash()
    {
        using var computer = new Computer("two players");
        using var first = computer.StartGame("first");
        using var second = computer.StartGame("second");
        // Both games ask for a player before either waits, because waiting in here would block on
        // the first while the second has not asked yet.
        foreach (var game in (PlayedGame[])[first, second])
        {
            game.SignIn();
            game.ChooseOpponent("Player");
        }

        first.AwaitFight();
        second.AwaitFight();
        first.PlayCard(3, 15);
        second.PlayCard(-3, -15);
        Wait.For(() => first.Ask("births()") == second.Ask("births()"), "the same units on the same frames", computer.CheckServer);

        // The target is worked out once, after the halt: at key frame 200 the first game has to
        // reach 350 while the second stands still.
        using (second.Halt())
            first.Until($"Room.Current.KeyFrameNoFromServer >= {first.Number("Room.Current.KeyFrameNoFromServer") + 150}");

        second.Until($"Room.Current.mFrameCount >= {first.Number("Room.Current.mFrameCount")} and Clock.Scale == 1");
        second.Photograph("caught up");

        second.Kill();
        using var again = computer.StartGame("second");
        // Not SignIn, which waits for the city's buttons: here Play has to lead straight back into
        // the running battle.
        again.Press("LoginLobby/Play");
        again.AwaitFight();
        again.Until("Room.Current:GetUnit(0, 1) and Room.Current:GetUnit(1, 1)");
        again.PlayCard(3, -15);

        first.Press("UIBattleScene/Pause");
        first.Press("UIBattleScene/GiveUp");
        Assert.Equal((Lost, Won), (first.AwaitResult(), again.AwaitResult()));
        first.Close();
        again.Close();
    }
}
