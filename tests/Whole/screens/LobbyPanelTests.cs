/*
 * Plays the screens around the city, from deck choice and card collection to replays, options,
 * login and the quit question, by taps, drags, wheel and Escape. A test opens a panel by its path,
 * acts through Pointer or Front.Input, then compares what is shown with what Client, GameSetting
 * or UserPrefsData hold. Scripts run through Lua where no tap leads to the state. Stored choices,
 * the screen size, the language and the click lock outlive a single panel, so the tests and
 * Dispose put them back.
 */
namespace Whole.Tests;

public sealed class LobbyPanelTests : ScreenTest
{
    /// <summary>
    /// The callback does nothing, so only the showing and closing of the question counts.
    /// AskAtLogin and the test that asks twice share it, which makes both questions the same.
    /// </summary>
    private const string Ask = """
        local Texts = include('Game.UI.Texts')
        include('Game.UI.QuestionPanel').Ask(Texts.UnknownPlayer, Texts.BeginAnew, Texts.Cancel, function() end)
        """;

    /// <summary>
    /// Read anew at each use into a new array, so a copy kept in a variable stays as the deck was.
    /// Index 0 belongs to Slot1.
    /// </summary>
    private static int[] FirstDeck => [.. Client.Instance.CardData.CardGroupList[0].GroupItemList.Select(card => card.BaseCardId)];

    /// <summary>
    /// Searched anew at each use: once a card has been dragged into the deck, its InDeck mark rules
    /// it out and another is found. The name is "Card" followed by the id. First throws if the deck
    /// holds all the cards shown.
    /// </summary>
    private static Node SpareCard => Pointer.AllShown("Collection/Cards/Icon").Select(icon => icon.Parent!)
        .First(card => card.Name.StartsWith("Card") && !card.Find("InDeck")!.Active);

    /// <summary>
    /// The lock is static and the deck number is stored, so both would reach into later tests.
    /// xUnit disposes after a failed assertion too.
    /// </summary>
    public override void Dispose()
    {
        UIEventTrigger.LockOnClick = false;
        UserPrefsData.DeleteKey("LobbyDeck");
        base.Dispose();
    }

    [Fact]
    public void Of_two_buttons_tapped_in_a_hurry_only_the_first_acts_and_none_under_the_lock()
    {
        Click("CityPanelBottom/Fight");
        // Both places are found before the first tap, so that no search for a tab comes between
        // the two.
        var (second, third) = (PlaceOf("Tabs/Deck2"), PlaceOf("Tabs/Deck3"));

        Pointer.Press(second);
        // Let go by hand, so that the four frames below are the whole pause before the next tap.
        Front.Input.Buttons[0] = false;
        Frame(4);
        Pointer.Click(third); // 0.2 s later
        // Decks are stored from zero: Deck2 is 1, and 2 here would mean that the hurried tap on
        // Deck3 had acted.
        Assert.Equal(1, UserPrefsData.GetInt("LobbyDeck"));

        UIEventTrigger.LockOnClick = true;
        Pointer.Click(third);
        Assert.Equal(1, UserPrefsData.GetInt("LobbyDeck"));
    }

    [Fact]
    public void Decks_are_pages_that_drags_and_tabs_turn_and_the_panel_remembers()
    {
        Click("CityPanelBottom/Fight");
        var middle = PlaceOf("GameBattlePanel/Pages");
        // Looks the pages up at each call, because the panel is closed and opened again between
        // two readings.
        float Position() => Shown("GameBattlePanel/Pages")!.Get<ScrollView>()!.Position.X;

        Pointer.Drag(middle, middle - new Vector2(200, 0));
        // The position runs from 0 to 1 over three pages, so the second stands at 0.5 and the
        // third at 1. A drag of 200 to the left turns one page.
        Assert.Equal(0.5f, Position(), 0.001f);
        Assert.NotNull(Shown("Tabs/Deck2/Mark"));

        Click("Tabs/Deck3");
        Pointer.Tap(Key.Escape);
        Click("CityPanelBottom/Fight");
        // Nothing has turned the pages since the panel was reopened, so the 1 comes from what was
        // remembered.
        Assert.Equal(1, Position(), 0.001f);
        Assert.NotNull(Shown("Tabs/Deck3/Mark"));
    }

    [Theory]
    [InlineData("CardPanel")]
    [InlineData("GameBattlePanel")]
    public void Cards_have_their_pictures_as_soon_as_they_are_shown(string panel)
    {
        Lua("include('Game.Data.Session').Close()"); // the next city knows no picture of this one
        Until(() => HeadlessGame.IsIn(SceneType.Login), "the login");
        Headless.GoToCity();

        Lua($"include('Game.UI.Panels').Open('{panel}')");

        // Read straight after opening, with no wait between, as a picture that comes later would
        // be too late for this test.
        var pictures = Pointer.AllShown($"{panel}/Icon").Select(icon => icon.Get<Picture>()!.Sprite!.Name).ToList();
        // Without this an empty list would pass the next check.
        Assert.NotEmpty(pictures);
        Assert.DoesNotContain("SharedTransparentSprite", pictures);
    }

    [Theory]
    [InlineData("Label(panel, 'Bakc')")]
    [InlineData("Button(panel, 'Bakc')")]
    [InlineData("Press(panel, 'Bakc', print)")]
    [InlineData("Tint(panel, 'Bakc', Color.White)")]
    [InlineData("Sound(panel, 'Bakc')")]
    public void A_wrong_path_is_told_with_its_panel_and_the_line_that_asks(string call)
    {
        var told = Lua($$"""
            local panel = Node('HelloPanel')
            local _, fault = pcall(function()
              include('Game.UI.Parts').{{call}}
            end)
            panel:Destroy()
            return fault
            """).ToString();

        // Only the end is compared, since the name of the script stands before the line number.
        Assert.EndsWith(":3: HelloPanel has no part \"Bakc\"", told);
    }

    [Fact]
    public void The_chosen_deck_and_skins_go_into_the_battle()
    {
        Click("CityPanelBottom/Fight");
        Click("Tabs/Deck3");
        Click("GameBattlePanel/Keep");
        Click("GameBattlePanel/Flag");
        Click("GameBattlePanel/Flag");
        Click("GameBattlePanel/Computer");
        Until(() => HeadlessGame.IsIn(SceneType.Battle) && Player.GetBase()?.Agent is not null, "the base");
        // The battle has begun with the skin by now. Deleting the key before the assertions keeps
        // it from later tests even if one fails.
        UserPrefsData.DeleteKey("SkinKeep");

        // Index 2 is the deck of the tab Deck3.
        var deck = Client.Instance.CardData.CardGroupList[2];
        Assert.All(Enumerable.Range(0, 4), place => Assert.NotNull(deck.GetCardGroupItem(Player.GetHandCardByIndex(place)!.ExcelId)));
        Assert.StartsWith("keep", Player.GetBase()!.Agent!.Name, StringComparison.OrdinalIgnoreCase);
        // Gives a flag that was wrongly kept a second to appear, otherwise its absence would prove
        // little.
        Run(1);
        Assert.Null(Player.GetFlagAgent()); // switched on and off again
    }

    /// <summary>
    /// Both ways out are tried, Escape and the button. The second search also shows that the first
    /// was left cleanly enough to start again.
    /// </summary>
    [Fact]
    public void Waiting_for_a_player_can_be_called_off()
    {
        Click("CityPanelBottom/Fight");
        Click("GameBattlePanel/Player");
        Assert.Equal("Looking for an opponent…", Text("PvpLoadingPanel/Title"));

        Pointer.Tap(Key.Escape);
        Assert.Null(Shown("PvpLoadingPanel"));

        Click("GameBattlePanel/Player");
        Click("PvpLoadingPanel/Cancel");
        Assert.Null(Shown("PvpLoadingPanel"));
        Assert.NotNull(Shown("GameBattlePanel"));
    }

    [Fact]
    public void A_card_of_the_deck_is_found_in_the_collection()
    {
        Click("CityPanelBottom/Cards");
        var dearest = FirstDeck.MaxBy(id => TableTool.GetBaseCardData(id)!.Cost);
        // Slots count from one: the card at index 0 lies in Slot1.
        var slot = $"CardPanel/Deck/Slot{Array.IndexOf(FirstDeck, dearest) + 1}";

        Click(slot);
        // The tap on the slot must have scrolled the card into reach, or no place is found for it.
        // The mouse stays over it for the wheel below.
        Front.Input.Mouse = PlaceOf($"Collection/Card{dearest}");
        Assert.Null(Shown("CardPanel/Below"));

        // The wheel is turned for one frame and set back to 0, so that the next frame does not
        // scroll again. No arrow above means that the list is back at its top.
        Front.Input.Wheel = 5; // over a card
        Frame();
        Front.Input.Wheel = 0;
        Frame();
        Assert.Null(Shown("CardPanel/Above"));

        Click("CardPanel/Below");
        Assert.NotNull(Pointer.Reachable($"Collection/Card{dearest}"));
        Assert.Null(Shown("CardPanel/Below"));
    }

    [Fact]
    public void In_a_window_that_has_grown_no_arrow_leads_to_a_card_in_full_view()
    {
        var usual = Front.ScreenSize;
        try
        {
            // The panel is opened and a card tapped while the window is narrow, so that the list
            // has been laid out for that size before it grows.
            Front.ScreenSize = new Vector2(480, 800);
            Frame(3);
            Click("CityPanelBottom/Cards");
            Click($"Collection/{SpareCard.Name}");
        }
        finally
        {
            // In finally, because a failure in the narrow window would otherwise leave its size to
            // the following tests.
            Front.ScreenSize = usual;
        }

        Frame(3);
        Front.Input.Mouse = PlaceOf($"Collection/{SpareCard.Name}");
        Front.Input.Wheel = -0.1f;
        Frame();
        Front.Input.Wheel = 0;
        Frame();
        // The first arrow that is shown would be the result, so null means that neither is.
        Assert.Null(Shown("CardPanel/Above") ?? Shown("CardPanel/Below"));
    }

    [Fact]
    public void The_back_key_leaves_a_field_before_it_closes_the_panel()
    {
        Click("CityPanelBottom/Replays");
        Click("ReplayPanel/Tabs/Latest");
        Click("Find/Code");
        // Makes sure that the field has the focus, without which the first Escape would have
        // nothing to leave.
        Assert.NotNull(PointerRouter.Current!.Selected);

        Pointer.Tap(Key.Escape);
        Assert.Null(PointerRouter.Current.Selected);
        Assert.NotNull(Shown("ReplayPanel"));

        Pointer.Tap(Key.Escape);
        Assert.Null(Shown("ReplayPanel"));
    }

    [Fact]
    public void A_dragged_card_changes_places_with_one_on_the_other_side_of_the_deck()
    {
        Click("CityPanelBottom/Cards");
        var before = FirstDeck;
        var spare = SpareCard;
        // Cuts off the four letters of "Card": "Card104" gives 104.
        var spareId = int.Parse(spare.Name[4..]);

        Pointer.Drag(PlaceOf("Deck/Slot1"), PlaceOf("Deck/Slot2"));
        // A drag from slot to slot within the deck changes nothing, not even the order.
        Assert.Equal(before, FirstDeck);

        Pointer.Drag(Pointer.PlaceOf(spare), PlaceOf("Deck/Slot1"));
        // Compared sorted, because the new card need not take the slot of the old one. A deck of
        // 1, 2, 3 that gives 1 for 9 must hold 2, 3, 9.
        Assert.Equal(before[1..].Append(spareId).Order(), FirstDeck.Order());

        // The slot is worked out from the id for the same reason. Dropping on the card that was
        // given away swaps the two back, and then even the order must agree.
        Pointer.Drag(PlaceOf($"Deck/Slot{Array.IndexOf(FirstDeck, spareId) + 1}"), PlaceOf($"Collection/Card{before[0]}"));
        Assert.Equal(before, FirstDeck);
    }

    [Fact]
    public void A_late_answer_to_one_change_of_a_deck_does_not_undo_the_next()
    {
        // The answers are held back so that the second change is made before the first answer
        // arrives.
        Server.Faults.Add("delay=2000@25017*");
        Click("CityPanelBottom/Cards");
        Pointer.Drag(Pointer.PlaceOf(SpareCard), PlaceOf("Deck/Slot1"));
        Run(0.5f);
        Pointer.Drag(Pointer.PlaceOf(SpareCard), PlaceOf("Deck/Slot1"));
        // Taken before either answer, so it is the state that the client has set by itself.
        var changed = FirstDeck;

        Run(1); // only the first answer is there
        Assert.Equal(changed, FirstDeck);
        // The word that all is saved must wait for the answer to the last change.
        Assert.Null(Shown("CardPanel/Saved"));

        Run(1);
        Assert.Equal(changed, FirstDeck);
        Assert.NotNull(Shown("CardPanel/Saved"));
    }

    [Fact]
    public void A_card_whose_panel_closes_in_the_middle_of_a_drag_is_not_dropped_later()
    {
        Click("CityPanelBottom/Cards");
        var before = FirstDeck;
        var spare = SpareCard;
        Pointer.Press(Pointer.PlaceOf(spare));
        Pointer.MoveTo(PlaceOf("Deck/Slot1"));
        Pointer.Tap(Key.Escape);
        // The button is let go only after Escape has closed the panel, so the drag never ends over
        // a slot in the usual way.
        Pointer.Release();

        Click("CityPanelBottom/Cards");
        // Dragging the bar picks up no card. If the old one were still held, this release over
        // Slot1 would drop it there.
        Pointer.Drag(PlaceOf("Collection/Bar"), PlaceOf("Deck/Slot1"));

        Assert.Equal(before, FirstDeck);
    }

    [Fact]
    public void The_back_key_on_the_way_into_the_city_asks_nothing_and_works_there()
    {
        BeginBattle();
        GiveUp();
        Lua("include('Game.Data.Battle').Leave()");
        Until(() => Scenes.ActiveName == "City_Scene", "the town behind the loading screen");
        // The scene is already active but not yet fully entered; only in this gap is the Escape
        // below of interest.
        Assert.NotNull(SceneManager.Instance.EnteringScene);

        Pointer.Tap(Key.Escape);
        Until(() => HeadlessGame.IsIn(SceneType.City), "the city");
        // Leaves time for a question that the early Escape might bring up late.
        Run(0.5f);
        Assert.Null(Shown("QuitGame"));

        Pointer.Tap(Key.Escape);
        Click("QuitGame/No");
        Assert.Null(Shown("QuitGame"));

        Pointer.Tap(Key.Escape);
        Assert.NotNull(Shown("QuitGame"));
        // With the question open, Escape closes it instead of asking again.
        Pointer.Tap(Key.Escape);
        Assert.Null(Shown("QuitGame"));
    }

    [Fact]
    public void The_question_whether_to_quit_is_as_large_as_the_screen()
    {
        var size = Front.ScreenSize;
        Front.ScreenSize = size * 2;
        AndroidEvent.Instance.ClearOpenPanel(); // so it is made anew
        Frame();

        Pointer.Tap(Key.Escape);

        var panel = Shown("QuitGame")!;
        var (area, scale) = (panel.Get<UiRect>()!.Area, panel.WorldScale.X);
        Click("QuitGame/No");
        // The size was measured above and is put back before the assertion, so that a failure does
        // not leave a doubled screen.
        Front.ScreenSize = size;
        Frame();
        // The area is in the panel's own units; times its scale in the world it gives screen
        // units.
        Assert.Equal(size * 2, new Vector2(area.Width, area.Height) * scale);
    }

    [Fact]
    public void A_question_that_the_back_key_has_closed_at_the_login_can_be_asked_again()
    {
        AskAtLogin();
        Run(0.5f);

        Pointer.Tap(Key.Escape);
        Assert.Null(Shown("QuestionPanel"));

        Lua(Ask);
        Until(() => Shown("QuestionPanel") is not null, "the second question", 2);
        Click("QuestionPanel/No");
    }

    /// <summary>
    /// There is no assertion: GoToCity has to get past the open question, and the test fails if it
    /// throws.
    /// </summary>
    [Fact]
    public void A_question_that_a_test_has_left_over_the_login_does_not_stop_the_next_test()
    {
        AskAtLogin();

        Headless.GoToCity();
    }

    [Fact]
    public void The_player_has_his_name_in_the_language_that_he_has_chosen()
    {
        var english = Text("CityPanelTop/Name");
        Click("CityPanelTop/Options");
        // The children of the list stand in the order of the language codes, so the code serves as
        // index.
        Pointer.Click(Pointer.PlaceOf(Shown("OptionsPanel/Languages")!.Child((int)Language.LanguageTypeCode.Russian)));
        Click("OptionsPanel/Back");

        var russian = Text("CityPanelTop/Name");
        // Goes back to English before the assertion, since the other tests look for English words.
        Lua("LanguageChangeClass.Instance:LanguageChange(Language.LanguageTypeCode.English)");

        Assert.Equal(english!.Replace("Player", "Игрок"), russian);
    }

    [Fact]
    public void The_options_write_the_name_of_arabic_joined_in_another_language_too()
    {
        Click("CityPanelTop/Options");

        var choice = Shown("OptionsPanel/Languages")!.Child((int)Language.LanguageTypeCode.Arabic);

        Assert.True(Typography.IsShapedArabic(choice.GetBelow<Label>()!.Text));
    }

    [Fact]
    public void The_options_switch_off_what_a_battle_shows()
    {
        Click("CityPanelTop/Options");

        Click("OptionsPanel/Shake");
        Click("OptionsPanel/Levels");
        var settings = GameSetting.Instance;
        // The two settings point opposite ways: true for PauseShakeScreen means no shaking, while
        // false for ShowUnitLevel means no levels. Both options must be on at the start.
        Assert.Equal((true, false), (settings.PauseShakeScreen, settings.ShowUnitLevel));
        Assert.Null(Shown("OptionsPanel/Shake/Box/On"));

        Click("OptionsPanel/Shake");
        Click("OptionsPanel/Levels");
        Assert.Equal((false, true), (settings.PauseShakeScreen, settings.ShowUnitLevel));
        Assert.NotNull(Shown("OptionsPanel/Levels/Box/On"));
    }

    [Fact]
    public void Every_card_has_its_texts_and_every_toy_its_place_on_the_stage()
    {
        Click("CityPanelBottom/Cards");

        // Card 101 must have name 20101 and intro 20301, and its toy must be a node under the
        // stage, which spells are spared. The result is the number of cards, a colon and the ids
        // at fault, as in "30:104".
        var faults = Lua("""
            local faults, stage = {}, Scenes.Find('Table')
            for _, id in ipairs(include('Game.Data.Cards').Owned()) do
              local card = include('Game.Data.Cards').Get(id)
              if card.name ~= 20000 + id or card.intro ~= 20200 + id or not (card.isSpell or stage:Find(card.icon)) then
                table.insert(faults, id)
              end
            end

            return #include('Game.Data.Cards').Owned() .. ':' .. table.concat(faults, ' ')
            """);

        // The count shows that the script went through as many cards as the table has; nothing
        // after the colon means no faults.
        Assert.Equal($"{TableTool.GetAllBaseCardData().Count}:", faults.ToString());
    }

    [Fact]
    public void Every_text_that_scripts_name_exists()
    {
        // Gathers the names whose id yields the empty text. If no number is found at all the
        // script returns false, which is not "", so an empty table fails too.
        var missing = Lua("""
            local count, missing = 0, ''
            for name, id in pairs(include('Game.UI.Texts')) do
              if type(id) == 'number' then
                count = count + 1
                missing = missing .. (Language.String(id) == Language.emptyStr and name .. ' ' or '')
              end
            end

            return count > 0 and missing
            """);

        Assert.Equal("", missing.ToString());
    }

    private void AskAtLogin()
    {
        Lua("include('Game.Data.Session').Close()");
        Until(() => HeadlessGame.IsIn(SceneType.Login), "the login");
        Lua(Ask);
        // The node is not used; the call is there so that the question is within reach before the
        // test goes on.
        Pointer.Reachable("QuestionPanel/No");
    }
}
