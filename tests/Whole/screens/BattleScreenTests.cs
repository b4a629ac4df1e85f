/*
 * Plays battles on the server through the screens a player sees, from the city's Fight button to
 * the result and the replay list. Tests act by clicks, drags and keys, and read the outcome from
 * texts and nodes found by their path. Run lets a given number of seconds pass, while Until goes
 * on until a condition holds. Most tests enter by BeginBattle, and those about the countdown or
 * the loading click their own way in. Several end with Leave, which takes them out by a button.
 */
namespace Whole.Tests;

/// <summary>What surrounds the board, in battles on the server.</summary>
public sealed class BattleScreenTests : ScreenTest
{
    private static string? Time => Text("UIBattleScene/Clock/Time");

    [Fact]
    public void Compiled_code_shows_a_tip_by_its_text()
    {
        TipsType.ShowTipsOne("Mind the geese");

        Until(() => Text("TipsType/Text") == "Mind the geese", "the tip");
    }

    [Fact]
    public void A_countdown_leads_into_the_fight()
    {
        var words = new List<string>();
        Click("CityPanelBottom/Fight");
        Click("GameBattlePanel/Computer");

        Until(() =>
        {
            // The text is polled far more often than it changes, so a word is added only when it
            // differs from the last one. While no countdown is shown the text is null and is
            // skipped.
            if (Text("Countdown/Text") is { } word && words.LastOrDefault() != word)
                words.Add(word);

            // That the countdown is hidden is not enough, as it is hidden before it starts too;
            // "Fight!" must have been seen first.
            return words.Contains("Fight!") && Shown("Countdown") is null;
        }, "the end of the countdown");

        Assert.Equal(["3", "2", "1", "Fight!"], words);
        Assert.Equal(4, HandCards().Length);
        Assert.Equal("Computer", Text("Top/Right/Text"));
        Assert.StartsWith("Drag a card", Hint);
    }

    [Fact]
    public void The_next_card_rises_into_the_slot_of_the_one_that_was_played()
    {
        BeginBattle();
        var card = Player.GetHandCardByIndex(1)!;
        var played = $"Hand/Card{card.ExcelId}";
        Until(() => Player.GetEnergy() >= card.Cost, "enough energy");
        // Place, ids and the next card's name are read before the play, because afterwards the
        // card and its slot's old content are gone.
        var slot = PlaceOf(played);
        var before = Player.GetHandCardsIdList();
        var next = Text("Next/Card/Name");

        // If this drag did play a card, the hand would change too early and the comparison below
        // would fail.
        Pointer.Drag(PlaceOf("Next/Card"), Pointer.PlaceOf(2, 17)); // it is not his yet
        Pointer.Drag(slot, Pointer.PlaceOf(2, 17));
        Run(0.5f);

        // The drawn card is the one id that was not in the hand before; Single fails if none or
        // several have come.
        var drawn = Player.GetHandCardByCardId(Player.GetHandCardsIdList().Except(before).Single())!;
        Assert.Null(Shown(played));
        Assert.Equal(slot, PlaceOf($"Hand/Card{drawn.ExcelId}"));
        Assert.Equal(next, Text($"Hand/Card{drawn.ExcelId}/Name"));
        Assert.NotEqual(next, Text("Next/Card/Name"));
        Assert.Equal($"{Player.GetEnergy()}", Text("Hand/Energy/Number"));
    }

    [Fact]
    public void The_menu_holds_the_clock_until_the_player_goes_on()
    {
        BeginBattle();
        Run(2.5f);

        Pointer.Tap(Key.Escape);
        Run(5);
        // The clock starts at 3:00, so 2.5 s leave 177.5 s, shown as 2:58. The 5 s under the menu
        // must not count.
        Assert.Equal(("Paused", "2:58"), (Text("Menu/Title"), Time));

        Click("Menu/GoOn");
        Run(2);
        Assert.Null(Shown("UIBattleScene/Menu"));
        // Two more seconds leave about 175.5 s; two readings are allowed, as the steps do not fall
        // exactly on a second.
        Assert.Matches("2:5[56]", Time);
    }

    [Fact]
    public void Who_opens_the_menu_during_the_countdown_finds_the_fight_waiting()
    {
        Click("CityPanelBottom/Fight");
        Click("GameBattlePanel/Computer");
        Until(() => Text("Countdown/Text") == "2", "the countdown");

        Pointer.Tap(Key.Escape);
        // Six seconds are more than the rest of the countdown needs, so a clock that ran on under
        // the menu would no longer show 3:00.
        Run(6);
        Assert.Equal(("Paused", "3:00"), (Text("Menu/Title"), Time));

        Click("Menu/GoOn");
        Run(2);
        Assert.Matches("2:5[789]", Time);
    }

    [Fact]
    public void Who_gives_up_has_lost_and_sees_his_experience_grow()
    {
        BeginBattle();
        // Two marbles are put in the bag during the battle, so that the result has something to
        // count.
        Assert.True(ItemPanelMng.PutItemInBag(10001, 2, ItemPanelType.ItemPanelPack));

        GiveUp();
        // Gives the banner and the experience bar time to reach their final size and value.
        Run(3);

        var client = Client.Instance;
        // Worked out after the battle, when the gained experience is already in. The cast comes
        // before the division to keep the fraction: 10 of 40 is 0.25.
        var share = (float)client.Exp / TableTool.GetExpData(client.Level)!.Exp;
        Assert.Equal("Defeat", Text("ResultPanel/Banner/Text"));
        Assert.Equal(1, Shown("Banner/Cloth")!.LocalScale.X, 0.001f);
        Assert.Equal("Experience: +10", Text("ResultPanel/Gained"));
        Assert.Equal("Marbles found: 2", Text("ResultPanel/Marbles/Text"));
        Assert.Equal($"{client.Level}", Text("ResultPanel/Level/Number"));
        Assert.Equal(share, Shown("Reward/Bar")!.Get<Slider>()!.Value, 0.01f);
        Leave("ResultPanel/Back");
    }

    [Fact]
    public void A_replay_that_finds_no_room_is_told()
    {
        BeginBattle();
        // A folder with the name of the partial file stands where the replay list would be
        // written, so the write fails.
        var obstacle = Directory.CreateDirectory(Path.Combine(Utility.GetUserRootPath(false), "Rec", "recordlist.bytes.part"));

        GiveUp();
        Run(1);

        ExpectError("recordlist.bytes.part");
        Assert.Equal("The replay could not be saved.", Text("ResultPanel/ReplayLost/Text"));
        // The folder has to go again, or later battles could not save their replays either.
        obstacle.Delete();
        Leave("ResultPanel/Back");
    }

    [Fact]
    public void A_battle_that_has_ended_while_it_loaded_shows_its_result_alone()
    {
        // Set before the fight is asked for, so that it is in force when the battle begins.
        Server.Faults.Add("end@15002");
        Click("CityPanelBottom/Fight");
        Click("GameBattlePanel/Computer");

        Pointer.Reachable("ResultPanel/Back");

        Assert.Null(Shown("Countdown"));
        Assert.Null(Shown("UIBattleScene/Hand"));
        Leave("ResultPanel/Back");
    }

    [Fact]
    public void A_new_level_is_announced_on_the_banner()
    {
        BeginBattle();
        GiveUp();
        // Replaces the reward after the battle has ended and before the banner has played. It
        // names the current room, and going from level 1 to 2 is what brings up the extra line.
        Lua("G.reward = { room = G.way.room, gained = 30, oldLevel = 1, oldExperience = 0, level = 2, experience = 0 }");

        Run(3);

        Assert.Equal(1, Shown("Banner/NewLevel")!.LocalScale.X, 0.001f);
        Assert.Equal(1, Shown("Banner/Cloth")!.LocalScale.X, 0.001f);
        Assert.Equal("2", Text("ResultPanel/Level/Number"));
    }

    [Fact]
    public void A_kill_is_told_for_a_moment()
    {
        BeginBattle();
        var tower = Room.Current!.GetUnit(1, 2)!.Agent!;

        // The death is reported straight to the agent, without a fight; one frame is enough for
        // the line to appear.
        tower.OnDeath(DeathType.Default, 0, 3);
        Frame();
        Assert.Equal("Guard Tower", Text("Kills/Name"));
        Assert.NotEqual(Shown("Kills/Attacker")!.Get<Picture>()!.Color, Shown("Kills/Victim")!.Get<Picture>()!.Color);

        Run(3.1f);
        Assert.Null(Text("Kills/Name"));
    }

    [Fact]
    public void A_battle_is_shared_found_by_its_code_and_watched_with_both_hands()
    {
        BeginBattle();
        Run(4);
        GiveUp();
        Leave("ResultPanel/Back");

        Click("CityPanelBottom/Replays");
        Assert.Equal(("Defeat", "Computer"), (Text("Line1/Outcome/Text"), Text("Line1/Opponent")));
        Click("Line1/Share");
        Until(() => Text("Shared/Number") is not null, "the code");
        var code = Text("Shared/Number")!;

        Click("ReplayPanel/Latest");
        // The wrong code must differ from the real one: it is 00000001 if that happens to be
        // 00000000, and 00000000 in all other cases.
        Find(code == "00000000" ? "00000001" : "00000000");
        Until(() => Text("TipsType/Text") == "No battle has this code.", "the refusal");

        Find(code);
        // Being in the battle scene is not enough, since the hands are counted only once the fight
        // is running.
        Until(() => HeadlessGame.IsIn(SceneType.Battle) && Room.Current!.IsFighting, "the replay");
        Run(0.5f);
        Assert.Equal(4, HandCards().Length);
        Assert.Equal(4, HandCards("OtherHand").Length);

        // A click tells of a card, and does nothing to it.
        var card = HandCards("OtherHand")[^1];
        Pointer.Click(Pointer.PlaceOf(card));
        Assert.NotNull(Shown("Details"));
        Assert.False(Player.HasSelectedHandCard());
        Leave("UIBattleScene/Leave");
    }

    [Theory]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    [InlineData(1560, 720)]
    public void The_whole_board_lies_between_the_clock_and_the_hand(int width, int height)
    {
        var before = Front.ScreenSize;
        try
        {
            // The size is set before the battle begins, so that its camera and screens are built
            // for it.
            Front.ScreenSize = new Vector2(width, height);
            Frame();
            BeginBattle();

            // The four corners and the middles of the long sides stand for the whole board.
            foreach (var (x, z) in new[] { (-8, -22), (-8, 22), (8, -22), (8, 22), (-8, 0), (8, 0) })
            {
                Pointer.MoveTo(Pointer.PlaceOf(x, z), frames: 1);
                Assert.InRange(Input.Pointer.X, 0, width);
                Assert.InRange(Input.Pointer.Y, 0, height);
                // A point may be on the screen and still lie behind the clock or the hand, hence
                // this check besides the ranges.
                Assert.False(ClickIsOverUI.Instance.IsPointerOverUIObject(), $"({x}, {z}) is covered");
            }
        }
        finally
        {
            // The screen size is shared by all tests, so it is put back even if an assertion
            // fails.
            Front.ScreenSize = before;
            Frame();
        }
    }

    private static void Find(string code)
    {
        // The code is set in the field directly, not typed key by key; only the button is clicked.
        Pointer.Reachable("Find/Code").Get<TextInput>()!.Text = code;
        Click("Find/Watch");
    }
}
