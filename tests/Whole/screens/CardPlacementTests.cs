/*
 * Tests the way of a card from the hand to the board: picking it up, the marker and hint while it
 * is held, and the message sent when it is put down. Begin sets up a battle with four cards and a
 * known energy, and must run before the panel or the sent messages are read. Table rows and script
 * overrides are put in place before it. No server answers here: what the client sends is collected
 * in the battle, and a test that needs a reply plays the server's part itself.
 */
namespace Whole.Tests;

/// <summary>
/// From the hand to the board, by the mouse. The front line of player 0 is at z 15 and that of player 1 at -15; a unit
/// card reaches 1 m beyond it, a spell 12.
/// </summary>
public sealed class CardPlacementTests : ScreenTest
{
    private const int Pikeman = 101, Catapult = 112, Palisade = 132, FireRain = 141, Varnish = 145;

    private TestBattle _battle = null!;

    private static BattleSelectPanel Panel => BattleSelectPanel.Instance!;

    /// <summary>
    /// Decoded afresh on each call from all that was sent since the battle began. A single entry
    /// therefore means one play in the whole test, not one since the last look.
    /// </summary>
    private PlayHandCard[] Plays =>
        [.. _battle.Sent.Where(sent => sent.Id == PlayHandCard.Id).Select(sent => PlayHandCard.Read(new ByteBuffer(sent.Body)))];

    public override void Dispose()
    {
        // A test may fail before Begin has made a battle, so there may be none. It is closed
        // before the base class takes down what lies under it.
        _battle?.Dispose();
        base.Dispose();
    }

    [Theory]
    [InlineData(0, Pikeman, 2, 18, 18f, null)]
    [InlineData(0, Pikeman, 2, 13.2f, 14f, null)]
    [InlineData(0, Pikeman, 2, 12.8f, null, "Too far")]
    [InlineData(1, Pikeman, 2, -13.2f, -14f, null)]
    [InlineData(1, Pikeman, 2, -12.8f, null, "Too far")]
    [InlineData(0, FireRain, 2, 3.2f, 3.2f, null)]
    [InlineData(0, FireRain, 2, 2.9f, null, "Too far")]
    [InlineData(0, FireRain, 9.3f, 10, null, "off the board")]
    [InlineData(0, Pikeman, 11, 17, null, "off the board")]
    public void A_dragged_card_lands_by_the_drop_rules_or_the_player_is_told_why_not(
        int player, int card, float x, float z, float? landsAt, string? reason)
    {
        // The limit for a unit of player 0 is 15 - 1 = 14. A drop at 13.2 is 0.8 m past it and is
        // put back to 14; one at 12.8 is 1.2 m past and is refused. A spell's limit is 15 - 12 =
        // 3, with no such grace: 3.2 stays where it is and 2.9 is refused. For player 1 the signs
        // are turned round.
        Begin(player);

        Pointer.Drag(PlaceOf($"Hand/Card{card}"), Pointer.PlaceOf(x, z));

        // Both cards cost 3, so a play leaves 1 of 4; a refusal must cost nothing.
        Assert.Equal(landsAt is null ? 4 : 1, Player.GetEnergy());
        Assert.False(Player.HasSelectedHandCard());
        Assert.Null(Shown("MaskLayer/MaskArea"));
        if (landsAt is null)
        {
            Assert.Empty(Plays);
            Assert.Contains(reason!, Hint);
        }
        else
        {
            Assert.Equal(landsAt.Value, Assert.Single(Plays).Z, 0.05f);
            Assert.Null(Hint);
        }
    }

    [Fact]
    public void In_mirror_mode_the_away_player_drops_his_cards_on_the_home_side()
    {
        // With this override player 1 gets the limits of player 0: 12.8 is refused and 13.2 is put
        // back to 14.
        Own.Run("ScriptOverrides.Set('RoomCreateData.get_IsImageMode', function() return true end)");
        Begin(player: 1);

        Pointer.Drag(PlaceOf("Hand/Card101"), Pointer.PlaceOf(2, 12.8f));
        Assert.Empty(Plays);

        Pointer.Drag(PlaceOf("Hand/Card101"), Pointer.PlaceOf(2, 13.2f));
        Assert.Equal(14, Assert.Single(Plays).Z, 0.05f);
    }

    [Fact]
    public void Where_the_front_line_can_go_no_farther_the_player_is_told_so()
    {
        Begin();
        // The drop at -11.5 lies nearer home than this palisade of his own at -12 and is still
        // refused. The hint then speaks of being too close, not too far.
        _battle.Spawn(0, Palisade, -5, -12);

        Pointer.Drag(PlaceOf("Hand/Card101"), Pointer.PlaceOf(2, -11.5f));

        Assert.Empty(Plays);
        Assert.StartsWith("Too close", Hint);
    }

    [Fact]
    public void A_card_that_the_server_refuses_waits_until_it_is_picked_up_again()
    {
        // With 9 energy the card, which costs 3, can be paid for twice, even if nothing is given
        // back.
        Begin(energy: 9);
        Pointer.Drag(PlaceOf("Hand/Card101"), Pointer.PlaceOf(0, 17));
        Assert.Null(Shown("Hand/Card101"));

        // Stands in for the server's refusal. The click after it must not send the card again,
        // since the player is no longer holding it.
        Lua("include('Game.Room.Hands').Refuse(Room.Current, { player = 0, id = 101 })");
        Pointer.Click(Pointer.PlaceOf(0, 17));
        Assert.Single(Plays);
        Assert.Equal("That card could not be played.", Hint);

        Pointer.Drag(PlaceOf("Hand/Card101"), Pointer.PlaceOf(0, 17));
        Assert.Equal(2, Plays.Length);
    }

    [Fact]
    public void A_unit_card_just_beside_the_ground_is_moved_onto_it()
    {
        Begin();

        Pointer.Drag(PlaceOf("Hand/Card101"), Pointer.PlaceOf(9.2f, 17));

        // A unit card is moved to free ground near by, whereas a spell at the same x is refused.
        // Only the range is checked, not the exact place.
        Assert.InRange(Assert.Single(Plays).X, 6, 9);
    }

    [Theory]
    [InlineData(Pikeman, 2, 13.2f, "Put it down")]
    [InlineData(Pikeman, 2, 12.8f, "Too far")]
    [InlineData(Pikeman, 9.2f, 17, "Put it down")]
    [InlineData(FireRain, 9.2f, 17, "That is off")]
    public void Nothing_is_said_against_a_place_that_takes_the_card(int card, float x, float z, string hint)
    {
        Begin();

        Click($"Hand/Card{card}");
        Pointer.MoveTo(Pointer.PlaceOf(x, z));

        // The hint goes by where the card would land, not by the bare point: 13.2 is past the
        // limit of 14 and 9.2 is beside the ground, yet a unit card is taken at both.
        Assert.StartsWith(hint, Hint);
    }

    [Fact]
    public void A_point_on_the_front_line_is_red_yet_takes_the_card()
    {
        Begin();
        Click("Hand/Card101");
        var point = new Vector3(0, 0, 14);

        // The colour check counts the limit itself as outside and the play counts it as inside, so
        // z 14 gets a different answer from each.
        Assert.False(Panel.CheckSelectColor(point, Panel.m_canLayer));
        Assert.True(Panel.CreateUnitAtPosition(point, isSkillCard: true));
        Assert.Single(Plays);
    }

    [Fact]
    public void A_clicked_card_follows_the_mouse_and_is_played_once()
    {
        Begin(energy: 9);
        // Read while the card is still in the hand; the last drag starts from this place when the
        // card has left it.
        var inHand = PlaceOf("Hand/Card101");
        Pointer.Click(inHand);
        Pointer.MoveTo(Pointer.PlaceOf(0, 5));
        Assert.NotNull(Shown("Obj_Army_Red"));

        Pointer.MoveTo(Pointer.PlaceOf(0, 16));
        Assert.Equal(16, Shown("Obj_Army_Green")!.Position.Z, 0.05f);
        Assert.Null(Shown("Obj_Army_Red"));

        // The server has not answered yet.
        Pointer.Click(Pointer.PlaceOf(0, 16));
        Pointer.Click(Pointer.PlaceOf(0, 17));
        Pointer.Drag(inHand, Pointer.PlaceOf(0, 17));

        // Two clicks and a drag were tried, but a card that awaits its answer is not sent again.
        // It is paid for once: 9 - 3 = 6.
        Assert.Single(Plays);
        Assert.Equal(6, Player.GetEnergy());
    }

    [Fact]
    public void A_card_that_is_too_dear_is_grey_and_waits_in_the_players_hand()
    {
        Begin();
        // The grey layer lies two levels below the card, so the parent's parent gives the card's
        // name. Only the Catapult costs more than 4.
        Assert.Equal(["Card112"], Pointer.AllShown("Hand/BG/Gray").Select(gray => gray.Parent!.Parent!.Name));

        Pointer.Drag(PlaceOf("Hand/Card112"), Pointer.PlaceOf(0, 17));
        Assert.Empty(Plays);
        Assert.Equal("Not enough energy yet.", Hint);

        // Also after the hand was hidden for a while.
        var hand = Shown("UIBattleScene/Hand")!;
        hand.Active = false;
        hand.Active = true;
        // 4 + 1.6 = 5.6 covers the cost of 5.
        Player.ChangeEnergy(1.6f);
        Assert.Null(Shown("Hand/BG/Gray"));

        // No new pick-up is needed, because the drag that failed for want of energy left the card
        // selected.
        Pointer.Click(Pointer.PlaceOf(0, 17));
        Assert.Single(Plays);
        // 5.6 - 5 leaves 0.6, and the number shows whole points only.
        Assert.Equal("0", Text("Hand/Energy/Number"));
    }

    [Fact]
    public void One_card_is_raised_at_a_time_and_none_in_a_locked_hand()
    {
        Begin();

        Click("Hand/Card101");
        Click("Hand/Card141");
        Assert.Equal(["Card141"], Raised());

        Click("Hand/Card141");
        Assert.Empty(Raised());

        Click("Hand/Card101");
        // Escape first lowers the raised card. The menu must stay shut, as the key has then done
        // its work.
        Pointer.Tap(Key.Escape);
        Assert.Empty(Raised());
        Assert.Null(Shown("UIBattleScene/Menu"));

        SelectCardGridItem.SetLockCard(true);
        Click("Hand/Card101");
        Pointer.Drag(PlaceOf("Hand/Card141"), Pointer.PlaceOf(0, 17));
        Assert.Empty(Raised());
        Assert.Empty(Plays);
    }

    [Fact]
    public void A_card_in_hand_goes_without_a_word_when_the_window_is_closed()
    {
        Begin();
        Click("Hand/Card101");
        Assert.True(Player.HasSelectedHandCard());

        // The camera goes before the card, so the selected card has to be cleaned up with no
        // camera left.
        ZoomCam.Instance!.Node.Destroy();
        Frame();
        Shown("Hand/Card101")!.Destroy();
        Frame();

        Assert.Empty(Headless.Errors);
    }

    [Theory]
    [InlineData(0, 14, -1)]
    [InlineData(1, -14, 1)]
    public void The_shade_lies_from_the_front_line_towards_the_enemy(int player, float line, int direction)
    {
        Begin(player);

        Click("Hand/Card101");

        Assert.Equal(line, Shown("MaskLayer/MaskArea")!.Position.Z, 0.01f);
        // The shade's node stands 24 m beyond the line on the enemy's side: 14 - 24 = -10 for
        // player 0, and -14 + 24 = 10 for player 1.
        Assert.Equal(line + 24 * direction, Shown("MaskArea/Shade")!.Position.Z, 0.01f);
    }

    [Theory]
    [InlineData(FireRain, "foe")]
    [InlineData(Varnish, "friend")]
    public void A_spell_lights_up_whom_it_would_touch_until_it_is_let_go(int card, string expected)
    {
        Begin();
        (string Name, Agent Unit)[] units =
        [
            ("friend", _battle.Spawn(0, Palisade, -2, 10)),
            ("foe", _battle.Spawn(1, Palisade, 2, 10)),
            ("far foe", _battle.Spawn(1, Palisade, 2, 2)),
        ];
        // Stored before the card is lifted, so that each unit is later compared with its own look
        // at rest.
        var looks = units.Select(each => LookOf(each.Unit)).ToArray();
        string[] Lit() => [.. units.Where((each, i) => LookOf(each.Unit) != looks[i]).Select(each => each.Name)];

        Pointer.Press(PlaceOf($"Hand/Card{card}"));
        Pointer.MoveTo(Pointer.PlaceOf(0, 10));
        Run(0.4f);
        Assert.Equal([expected], Lit());

        // Letting go over the hand calls the spell off: the lights go out and nothing is sent.
        Pointer.MoveTo(PlaceOf("Hand/Card112"));
        Pointer.Release();
        Assert.Empty(Lit());
        Assert.Empty(Plays);
    }

    // A palisade is 3 m wide and 0.8 m deep. The card is held over (0, 10).
    [Theory]
    [InlineData(2, 2.5f, "Obj_Effect_Green", "+friend +near")]
    [InlineData(3, 2.5f, "Obj_Effect_Green", "-friend -near")]
    [InlineData(3, 0.05f, "Obj_Effect_Green", "")]
    [InlineData(4, 2.5f, "Create_Building_Green Obj_Army_Green", "")]
    [InlineData(5, 2.5f, "Obj_DiLei_Green", "-beside -behind")]
    [InlineData(6, 8, "Obj_DianWang_Green", "-beside")]
    [InlineData(7, 2.5f, "Obj_Effect_Green", "")]
    public void The_effect_type_says_which_marker_shows_and_who_looks_helped_or_harmed(
        int effectType, float range, string marks, string lit)
    {
        Own.Row("basecard", FireRain, like: FireRain, ("EffectType", effectType), ("EffectRange", range));
        // From (0, 10) the nearest edges are 1 m away for friend, 1.1 for near, 3.1 for behind and
        // 3.5 for beside. With types 2 and 3 a range of 2.5 thus takes in the first two, and one
        // of 0.05 nobody.
        Begin();
        (string Name, Agent Unit)[] units =
        [
            ("friend", _battle.Spawn(0, Palisade, -2.5f, 10)),
            ("near", _battle.Spawn(1, Palisade, 0, 8.5f)),
            ("beside", _battle.Spawn(1, Palisade, 5, 10)),
            ("behind", _battle.Spawn(1, Palisade, 0, 6.5f)),
        ];
        // One look serves for all four, as they are the same building and at rest.
        var plain = LookOf(units[0].Unit);

        Pointer.Press(PlaceOf("Hand/Card141"));
        Pointer.MoveTo(Pointer.PlaceOf(0, 10));
        Run(0.4f);

        // A marker may have several marks, so its name is taken once. The names are sorted, and
        // the expected text must list them in that order.
        var shown = Pointer.AllShown("Create_Obj_Projcetor_Prefab/Mark").Select(mark => mark.Parent!.Name).Distinct();
        var looks = units.Select(each => (each.Name, Look: LookOf(each.Unit))).Where(each => each.Look != plain);
        Assert.Equal(marks, string.Join(' ', shown.Order()));
        Assert.Equal(lit, string.Join(' ', looks.Select(each => (IsGreen(each.Look) ? "+" : "-") + each.Name)));

        // More green than red counts as helped, written "+"; any other changed colour counts as
        // harmed, "-".
        static bool IsGreen(Vector4 color) => color.Y > color.X;
    }

    [Fact]
    public void An_upgraded_card_shows_the_range_of_its_level()
    {
        // The game's own table has no rows.
        Own.Run("""
            ScriptOverrides.Set('TableTool.GetTechnoCardData', function(id) return id == 9001 and STechnoCardData() or nil end)
            ScriptOverrides.Set('STechnoCardData.get_RangeModify', function() return 4 end)
            """);
        Own.Row("basecard", FireRain, like: FireRain, ("TechnoIdLv2", 9001));
        Begin();
        // Level 2 makes the card use the row named in TechnoIdLv2, which the override above
        // provides.
        Player.GetHandCardByCardId(FireRain)!.TechLv = 2;

        Click("Hand/Card141");
        Pointer.MoveTo(Pointer.PlaceOf(0, 10));

        // The marker's scale is the range divided by 8, here 4 / 8 = 0.5. The level's 4 replaces
        // the card's own 2.5 and is not added to it.
        Assert.Equal(new Vector3(0.5f, 1, 0.5f), Panel.SelectEffectByEffectType(isRed: false, effectType: 1)!.LocalScale);
    }

    [Fact]
    public void The_servers_word_on_one_card_leaves_the_next_in_the_players_hand_as_it_is()
    {
        Begin(energy: 9);
        Pointer.Drag(PlaceOf("Hand/Card101"), Pointer.PlaceOf(0, 17));
        // Copied before the server's word arrives, to show that the other cards do not move up
        // when the played one is removed.
        var places = HandCards().Select(card => card.Position.X).ToArray();
        Click("Hand/Card141");

        // Plays the server's confirmation of the first card while the second is selected.
        Player.RemoveHandCard(Pikeman);
        Pointer.MoveTo(Pointer.PlaceOf(0, 10));

        Assert.Equal(2.5f / 8, Shown("Obj_Effect_Green")!.LocalScale.X);
        Assert.Equal(places, HandCards().Select(card => card.Position.X));
    }

    [Fact]
    public void A_card_that_is_held_down_tells_what_it_is()
    {
        Begin();

        Pointer.Press(PlaceOf("Hand/Card112"));
        Run(0.3f);
        Assert.Equal("Catapult", Text("Details/Name"));

        Pointer.MoveTo(Pointer.PlaceOf(0, 17));
        // Once the card is over the board it is being placed, so its description must make way.
        Assert.Null(Shown("Details"));
    }

    [Fact]
    public void To_let_go_of_a_card_that_was_read_does_not_pick_it_up_and_its_text_goes_with_the_connection()
    {
        Begin();

        Pointer.Press(PlaceOf("Hand/Card101"));
        Run(1);
        Pointer.Release();
        // Leaves time for a late click to take effect, so that the next check would notice it.
        Run(0.5f);
        Assert.False(Player.HasSelectedHandCard());

        Click("Hand/Card101");
        Assert.True(Player.HasSelectedHandCard());

        Pointer.Press(PlaceOf("Hand/Card112"));
        Run(0.3f);
        // The loss of the connection is only announced here; the button is still held down, so
        // nothing else closes the text.
        Lua("include('Game.Data.Notices').Raise('ConnectionChanged', false)");
        Assert.Null(Shown("Details"));
    }

    private static string[] Raised() => [.. HandCards().Where(card => card.Anchored.Y > -60).Select(card => card.Name)];

    private static Vector4 LookOf(Agent unit) => unit.Node.GetBelow<SkinDrawable>()!.Own!.Get(Shader.Id("_EmissionColor"));

    // Each card has its table id as its number in the hand.
    private void Begin(int player = 0, float energy = 4)
    {
        // The default energy of 4 pays for any one of them except the Catapult.
        int[] cards = [Pikeman, Catapult, FireRain, Varnish]; // cost 3, 5, 3 and 2
        _battle = TestBattle.Start(stage: TestBattle.TwoPlayers, localPlayer: player, cards: cards);
        Player.SetEnergyFromServer(energy, ushort.MaxValue);
        foreach (var card in cards)
            RoomTest.Deal(Player, card, card);

        // Raised once all four cards are dealt, so that the hand on the screen is drawn from the
        // full set.
        Lua("include('Game.Data.Notices').Raise('HandChanged', Room.Current.LocalPlayer)");
        // The lock is static and outlasts the test that set it, so it is opened for each new
        // battle.
        SelectCardGridItem.SetLockCard(false);
        // Tests read the cards' places right after this, so the hand gets time to come to rest.
        Run(0.5f);
    }
}
