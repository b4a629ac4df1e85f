/*
 * Checks the hand of a player, the selection of a card and the energy that pays for it. Cards come
 * in through Deal, are selected and played through NpcCardManager or the player, and leave with
 * RemoveHandCard, which stands for the server's answer. State changes arrive over the event system
 * and are collected by Note in _states. Selection, camera lock and replay are global state, so
 * Dispose and the tests have to put back what they change.
 */
namespace Whole.Tests;

public sealed class HandAndEnergyTests : RoomTest
{
    private const int Pikemen = 101, Hounds = 121, Fireball = 141; // cost 3, 2 and 3

    private readonly List<(int Card, ENUM_CARD_STATE State, int Player)> _states = [];

    public HandAndEnergyTests() => EventSystem.Instance.Subscribe(EventId.EVENT_NPC_CARD_STATE_UPDATE, Note);

    public override void Dispose()
    {
        // The event system outlives the test, so a handler left behind would go on receiving the
        // events of later tests.
        EventSystem.Instance.UnSubscribe(EventId.EVENT_NPC_CARD_STATE_UPDATE, Note);
        GameGuideData.Instance.LockCamera(false);
        GameGuideData.Instance.IsSelectCard = false;
        base.Dispose();
    }

    [Fact]
    public void Cards_take_their_places_and_none_comes_twice()
    {
        var player = Fight().LocalPlayer!;
        var first = Deal(player, 1, Pikemen);
        Deal(player, 2, Hounds, index: 1);
        // Index 0 pushes the others back, which gives the order 3, 1, 2.
        Deal(player, 3, Fireball, index: 0);
        player.UseHandCard(1, new Vector3(0, 0, 17));

        // A card number already in the hand keeps its row and its place: neither Hounds nor index
        // 0 takes effect, only the mark of being played is cleared.
        Deal(player, 1, Hounds, index: 0);

        Assert.Equal("141(3),101(1),121(2)", player.GetHandCardsIdStr());
        Assert.False(first.IsUsingHandCard);
    }

    [Fact]
    public void Cards_that_the_server_does_not_deal_again_go()
    {
        var player = Fight().LocalPlayer!;
        Deal(player, 1, Pikemen);
        Deal(player, 2, Hounds);
        player.SelectHandCard(1);

        player.SetHandCardClearFlag();
        // Clearing the mark by hand does what a second deal would do, so card 2 survives the check
        // and the still marked card 1 goes.
        player.GetHandCardByExcelId(Hounds)!.IsCheck = false;
        Deal(player, 3, Fireball);
        player.CheckHandCardClearFlag();
        player.ClearSelectedHandCard();

        Assert.Equal([2, 3], player.GetHandCardsIdList());
        // The selected card has left by then, so the one state told carries the number -1.
        Assert.Equal([(-1, ENUM_CARD_STATE.NORMAL, 0)], _states);
    }

    [Fact]
    public void A_played_card_waits_in_the_hand_for_the_servers_answer()
    {
        var player = Fight().LocalPlayer!;
        var card = Deal(player, 37, Fireball);
        var removed = new List<int>();
        player.RemoveHandCardEvent += removed.Add;

        // With no card selected this call sends nothing, which is why a single message is expected
        // below.
        NpcCardManager.CallUnit(Vector3.One);
        NpcCardManager.ChangeCardState(0, 37, ENUM_CARD_STATE.SETLECT);
        NpcCardManager.CallUnit(new Vector3(90, 0, -2)); // a skill is not fitted
        // Player 0, card 37, then x 90 and z -2 as little-endian floats; the height is not sent.
        Assert.Equal(["00" + "25000000" + "0000B442" + "000000C0"], SentAs(10005));
        Assert.Equal((true, Fireball), (card.IsUsingHandCard, NpcCardManager.GetSelectedCardExcelId()));
        Assert.False(ZoomCam.Instance!.CanDrag);

        player.RemoveHandCard(37);
        // The second removal finds no card and must raise neither event again.
        player.RemoveHandCard(37);
        Assert.Equal([37], removed);
        Assert.Equal([(37, ENUM_CARD_STATE.SETLECT, 0), (37, ENUM_CARD_STATE.FIGHT, 0)], _states);
        Assert.Equal((0, false, true), (player.GetHandCardCount(), NpcCardManager.IsSelectCard(), ZoomCam.Instance.CanDrag));
    }

    [Fact]
    public void The_answer_for_one_card_leaves_the_pointer_to_the_next_that_is_held()
    {
        var player = Fight().LocalPlayer!;
        Deal(player, 1, Fireball);
        Deal(player, 2, Pikemen);
        player.UseHandCard(1, Vector3.One);
        NpcCardManager.ChangeCardState(0, 2, ENUM_CARD_STATE.SETLECT);

        player.RemoveHandCard(1);
        // Read before the card is let go, since the next call changes all three values.
        var held = (NpcCardManager.GetSelectCardId(), GameGuideData.Instance.IsSelectCard, ZoomCam.Instance!.CanDrag);
        NpcCardManager.ChangeCardState(0, 2, ENUM_CARD_STATE.NORMAL);

        Assert.Equal((2, true, false), held);
    }

    [Fact]
    public void Letting_go_of_a_card_leaves_the_camera_to_the_tutorial()
    {
        Deal(Fight().LocalPlayer!, 1, Pikemen);
        // Locked before the selection, so letting go must not simply switch dragging back on.
        GameGuideData.Instance.LockCamera(true);

        NpcCardManager.ChangeCardState(0, 1, ENUM_CARD_STATE.SETLECT);
        NpcCardManager.ChangeCardState(0, 1, ENUM_CARD_STATE.NORMAL);

        Assert.False(ZoomCam.Instance!.CanDrag);
    }

    /// <summary>
    /// Pikemen cost 3, so 2 of 5 are left where this side pays. A person's energy stays at 5 here,
    /// because the server's next value brings the cost.
    /// </summary>
    [Theory]
    [InlineData(TwoPlayers, 0, false, 5, 1)]
    [InlineData(TwoPlayers, 1, false, 5, 0)]
    [InlineData(AgainstComputer, 1, false, 2, 0)]
    [InlineData(TwoPlayers, 1, true, 2, 1)]
    public void Only_the_computer_and_a_replay_pay_when_the_card_leaves(int stage, int id, bool isReplay, int left, int events)
    {
        var player = Fight(stage).GetPlayer(id)!;
        player.SetEnergyFromServer(5, 0);
        Deal(player, 1, Pikemen);
        TestReplay.Pretend(isReplay);

        player.RemoveHandCard(1);

        Assert.Equal((left, events), (player.GetEnergy(), _states.Count));
    }

    /// <summary>
    /// From 5, a step to 6 is taken over silently and one to 7.5 is told, as the full points 7. A
    /// value a hair below zero counts as 0, while -0.0002 and NaN are refused and the old 5 stays.
    /// </summary>
    [Theory]
    [InlineData(6, 6, false)]
    [InlineData(7.5f, 7, true)]
    [InlineData(-0.00005f, 0, true)]
    [InlineData(-0.0002f, 5, false)]
    [InlineData(float.NaN, 5, false)]
    public void Only_a_large_correction_of_the_energy_is_told(float value, int energy, bool isTold)
    {
        var player = Fight().LocalPlayer!;
        player.SetEnergyFromServer(5, 0);
        var told = new List<int>();
        player.EnergyChangeEvent += told.Add;

        player.SetEnergyFromServer(value, 0);

        Assert.Equal(energy, player.GetEnergy());
        Assert.Equal(isTold ? [energy] : [], told);
    }

    /// <summary>
    /// Growth is 0.5 a second from 3, and only full points count: 10.7 s make 5.35, so 8. For frame
    /// 90 the time is 5.6 - 2.5 = 3.1 s, or 1.55 points; counted from the start it would be 2.8 and
    /// give 5. Frame 65535 lies far beyond the run, so nothing grows.
    /// </summary>
    [Theory]
    [InlineData(TwoPlayers, 0, 1, 1.9f, 3)] // 0.95 points grown
    [InlineData(TwoPlayers, 0, 1, 2.6f, 4)]
    [InlineData(TwoPlayers, 0, 1, 10.7f, 8)]
    [InlineData(TwoPlayers, 0, 90, 5.6f, 4)] // counts from the last check before frame 90, at 2.5 s
    [InlineData(TwoPlayers, 0, 65535, 10, 3)]
    [InlineData(TwoPlayers, 1, 1, 10, 3)]
    [InlineData(AgainstComputer, 1, 1, 2.6f, 4)]
    public void Energy_grows_by_full_points_for_those_who_play_here(int stage, int id, ushort frame, float seconds, int expected)
    {
        var player = Fight(stage).GetPlayer(id)!;
        player.EnergyIncreaseSpeed = 0.5f;
        player.SetEnergyFromServer(3, frame);

        Run(seconds);

        Assert.Equal(expected, player.GetEnergy());
    }

    [Fact]
    public void A_deck_keeps_the_first_entry_of_a_card()
    {
        var deck = Fight().LocalPlayer!.CardGroup;

        deck.AddCard(1005, 7, 2);
        deck.AddCard(1005, 8, 3);

        // The second entry for 1005 is ignored, and an unknown card counts as 0 instead of
        // failing.
        Assert.Equal((2, 0), (deck.GetCardCount(1005), deck.GetCardCount(9999)));
    }

    private void Note(object? args)
    {
        var values = (object[])args!;
        // The values are unboxed, so the sender must pass a real int; a long would throw here.
        _states.Add(((int)values[0], (ENUM_CARD_STATE)values[1], (int)values[2]));
    }
}
