/*
 * Plays the guided first battle and checks that it teaches in order, can be skipped and takes its
 * traces away. Begin starts it from the battle panel, Hear waits until the captain's speech begins
 * with the given words, and the tests act between such speeches as a learner would. GameGuideData
 * holds the camera lock and callbacks that the tutorial hangs into the game, and
 * AssertNothingIsLeft checks that they are gone. The base class marks the guide as seen, so a test
 * about that mark has to delete it first.
 */
namespace Whole.Tests;

public sealed class TutorialTests : ScreenTest
{
    private static GameGuideData Hooks => GameGuideData.Instance;

    [Fact]
    public void A_players_first_fight_teaches_him_the_game()
    {
        // Without the mark, the Fight button leads straight into the tutorial instead of the
        // battle panel.
        UserPrefsData.DeleteKey("GuideSeen");
        Click("CityPanelBottom/Fight");

        Hear("That old fort must fall.");
        Assert.True(SelectCardGridItem.isLockCard && !ZoomCam.Instance!.CanDrag);

        Hear("Drag the meadow");
        // The camera has gone along Z towards the fort; home is about 0.
        Assert.True(ZoomCam.Instance!.Node.Position.Z < -7);
        Pointer.Drag(new Vector2(500, 400), new Vector2(700, 400));

        // Only the pikemen can be chosen.
        Hear("Choose my pikemen.", within: 4);
        // Takes the place without asking whether the card is reachable, since it is not meant to
        // answer yet.
        Pointer.Click(Pointer.PlaceOf(Shown("Hand/Card111")!));
        Assert.False(Player.HasSelectedHandCard());
        Click("Hand/Card101");

        // Who closes the window now is taught again at the next start.
        Assert.False(UserPrefsData.GetBool("GuideSeen"));

        // Who puts them back is asked again.
        Hear("Put them down here.");
        Pointer.Drag(Pointer.PlaceOf(0, 16), Pointer.PlaceOf(0, 0));
        Hear("Choose my pikemen.");
        Assert.False(ZoomCam.Instance.CanDrag);
        Click("Hand/Card101");
        Pointer.Click(Pointer.PlaceOf(Shown("GuidePanel/Hole")!));

        Hear("Cards cost energy.");
        Assert.NotNull(Shown("GuidePanel/Mask"));
        Run(2);
        // The joined text checks number and state at once: exactly four units, each with an agent
        // that has been born. A missing agent would leave a gap.
        Assert.Equal("True True True True", string.Join(' ', Player.Units.Select(entry => entry.Unit.Agent?.IsBorned)));

        Hear("You may play as far");
        Assert.InRange(Player.FrontLinePosition, -1, 3);
        // Smaller numbers lie towards the enemy: 6 before the front line is refused with a hint,
        // while 1 behind it, as below, is allowed.
        Pointer.Drag(PlaceOf("Hand/Card111"), Pointer.PlaceOf(0, Player.FrontLinePosition - 6));
        Assert.StartsWith("Too far!", Hint);
        Assert.True(Pointer.PlaceOf(Shown("GuidePanel/Arrow")!).Y > Pointer.PlaceOf(0, 8).Y, "The arrow hides why");
        Pointer.Drag(PlaceOf("Hand/Card111"), Pointer.PlaceOf(0, Player.FrontLinePosition + 1));

        Hear("It’s cracking!");
        PlayOnUntil("Well fought.");
        Run(3);
        // The result holds back until the captain's last words have been clicked away.
        Assert.Null(Shown("ResultPanel"));
        Click("GuidePanel/Next");

        Until(() => Text("ResultPanel/Gained") is not null, "the reward", 2);
        Assert.Equal(("Victory", "Experience: +30"), (Text("ResultPanel/Banner/Text"), Text("ResultPanel/Gained")));
        AssertNothingIsLeft();
        Leave("ResultPanel/Back");
        Click("CityPanelBottom/Fight");
        // The finished tutorial counts as seen, so the same button now opens the battle panel.
        Assert.NotNull(Shown("GameBattlePanel"));
    }

    [Theory]
    [InlineData(null)] // during the countdown
    [InlineData("That old fort must fall.")]
    [InlineData("Choose my pikemen.")] // by itself, under the mask
    public void It_can_be_skipped_at_any_time(string? words)
    {
        Begin();
        // Deleted only after Begin, which needs the mark to reach the battle panel. So the mark
        // found at the end can only come from skipping.
        UserPrefsData.DeleteKey("GuideSeen");
        if (words is not null)
            Hear(words);

        Pointer.Tap(Key.Escape);
        // Escape must not open the battle's own menu during the tutorial.
        Assert.Null(Shown("UIBattleScene/Menu"));
        Leave("GuidePanel/Skip");

        AssertNothingIsLeft();
        Assert.True(UserPrefsData.GetBool("GuideSeen"));
    }

    [Fact]
    public void A_camera_that_was_dragged_away_during_the_countdown_comes_home()
    {
        Begin();
        Until(() => Shown("PvpLoadingPanel") is null, "the meadow");
        Pointer.Drag(new Vector2(1000, 400), new Vector2(200, 400));
        // Proves that the drag did move the camera, without which the check at the end would say
        // nothing.
        Assert.True(ZoomCam.Instance!.Node.Position.Z < -5);

        Hear("Choose my pikemen.");

        // Else the place for them lies beside the screen, and the camera is locked.
        Assert.InRange(ZoomCam.Instance.Node.Position.Z, -0.5f, 0.5f);
    }

    [Fact]
    public void The_place_for_the_pikemen_comes_into_sight_for_who_has_looked_closely()
    {
        Begin();
        Hear("Drag the meadow");
        Front.Input.Wheel = 20;
        Frame();

        Hear("Choose my pikemen.");
        Click("Hand/Card101");
        Run(3);

        // The place must lie at least 100 inside the left and right edges, where it can be tapped.
        Assert.InRange(Pointer.PlaceOf(Shown("GuidePanel/Hole")!).X, 100, Front.ScreenSize.X - 100);
    }

    [Fact]
    public void Who_loses_his_troops_before_the_fort_is_told_again_what_to_do()
    {
        Begin();
        Hear("Choose my pikemen.");
        Click("Hand/Card101");
        Pointer.Click(Pointer.PlaceOf(Shown("GuidePanel/Hole")!));
        Hear("Cards cost energy.");
        LoseTroops();

        Hear("You may play as far", within: 16);
        Pointer.Drag(PlaceOf("Hand/Card111"), Pointer.PlaceOf(0, Player.FrontLinePosition + 1));
        Until(() => Shown("GuidePanel/Speech") is null, "the captain's silence", 1);
        Run(2);
        // While the new troops live, the captain stays silent; only their loss brings the words
        // back.
        Assert.Null(Shown("GuidePanel/Speech"));
        LoseTroops();

        Hear("You may play as far", within: 2);
    }

    [Fact]
    public void A_fort_that_falls_early_leads_to_the_last_words()
    {
        Begin();
        Hear("Choose my pikemen.");

        // Brings down the enemy's fort while the tutorial still waits for the pikemen, so the
        // steps between are jumped over.
        Room.Current!.GetPlayer(1)!.GetBase()!.Agent!.SetCurHP(0, 1, 1, -1200, false);

        Hear("Well fought.", within: 3);
        Assert.Null(Shown("GuidePanel/Mask"));
        Click("GuidePanel/Next");
        Until(() => Shown("ResultPanel") is not null, "the result", 3);
    }

    [Fact]
    public void A_battle_that_ends_otherwise_takes_the_tutorial_away()
    {
        Begin();
        Hear("Choose my pikemen.");

        // Ends the battle with the fort still standing, a way for which the tutorial has no last
        // words.
        Room.LeaveRoom();

        Until(() => Shown("ResultPanel") is not null, "the result", 3);
        Assert.Null(Shown("GuidePanel"));
        AssertNothingIsLeft();
    }

    private static void Begin()
    {
        Click("CityPanelBottom/Fight");
        Click("GameBattlePanel/Learn");
        Until(() => Shown("GuidePanel") is not null, "the tutorial");
    }

    /// <summary>
    /// False also while no speech is shown, because the text is null then.
    /// </summary>
    private static bool Says(string words) => Text("GuidePanel/Speech/Text")?.StartsWith(words) == true;

    private static void Hear(string words, float within = 40) => Until(() => Says(words), $"\"{words}\"", within);

    /// <summary>
    /// Plays a card just behind the front line every half second, if one is ready. After 100 turns,
    /// at least 50 seconds of play, it gives up, and the last Hear, which allows no more time,
    /// fails with the missing words.
    /// </summary>
    private static void PlayOnUntil(string words)
    {
        for (var turn = 0; turn < 100 && !Says(words); turn++)
        {
            if (Pointer.AllShown("Hand/BG/Normal").FirstOrDefault() is { } card)
                Pointer.Drag(Pointer.PlaceOf(card.Parent!), Pointer.PlaceOf(0, Player.FrontLinePosition + 1));

            Run(0.5f);
        }

        Hear(words, within: 0);
    }

    /// <summary>
    /// Waits a second so that units just played have their agents, then takes from each its whole
    /// HP: one with 30 gets -30. Stockades are spared. The array keeps the loop steady if a death
    /// changes the list of units.
    /// </summary>
    private static void LoseTroops()
    {
        Run(1);
        foreach (var entry in Player.Units.Where(entry => !entry.Unit.IsStockadeType()).ToArray())
            entry.Unit.Agent!.SetCurHP(1, 1, 1, -entry.Unit.Agent.HP, false);
    }

    /// <summary>
    /// A callback or lock left behind would reach into the next battle, as GameGuideData is shared.
    /// </summary>
    private static void AssertNothingIsLeft()
    {
        Assert.False(Hooks.GuideLockCamera);
        Assert.All<Delegate?>(
            [
                Hooks.clickUICallBack, Hooks.click3dCallBack, Hooks.dragScreenCallBack, Hooks.moveCameraCallBack,
                Hooks.baseBuildHalfHpCallBack, Hooks.baseDeathCallBack,
            ],
            Assert.Null);
    }
}
