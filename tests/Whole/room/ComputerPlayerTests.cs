/*
 * Checks when the computer opponent plays a card and where it puts it. A test typically spawns
 * units or overrides table rows, gives player 1 energy and cards through Deal, lets the battle run
 * past a decision and reads the sent messages back through Plays. Decisions fall about a second
 * apart, so a run of 1.1 s covers one of them. Where a skill has to wait, a playable Hounds card
 * lies second in the hand, and its play shows that the decision was made and the skill passed
 * over.
 */
namespace Whole.Tests;

/// <summary>The computer is player 1: it stands at z -20, and its line begins at -15.</summary>
public sealed class ComputerPlayerTests : WholeGame
{
    private const int Pikemen = 101, Hounds = 121, Bear = 123, Palisade = 132, Fireball = 141, Frost = 142; // cost 3, 2, 5, 2, 3, 1

    private readonly TestBattle _battle;

    public ComputerPlayerTests() => _battle = TestBattle.Start(cards: [Palisade]);

    private RoomPlayer Computer => _battle.Room.GetPlayer(1)!;

    /// <summary>
    /// Decoded anew from the sent messages at each access, so a later read also holds plays made
    /// since, repeats included.
    /// </summary>
    private List<PlayHandCard> Plays =>
        [.. _battle.Sent.Where(sent => sent.Id == PlayHandCard.Id).Select(sent => PlayHandCard.Read(new ByteBuffer(sent.Body)))];

    public override void Dispose()
    {
        // A test that fails while it pretends a replay would otherwise leave that setting on for
        // the next one.
        TestReplay.Pretend(false);
        _battle.Dispose();
        base.Dispose();
    }

    [Fact]
    public void It_saves_up_for_its_first_card_and_asks_again_when_no_answer_comes()
    {
        // 4.9 is just short of the Bear's 5 but enough for the Hounds' 2, so an empty list proves
        // saving up and not poverty.
        Deal(4.9f, Bear, Hounds);
        _battle.Run(2.5f);
        Assert.Empty(Plays);

        Computer.SetEnergyFromServer(5, 0);
        _battle.Run(2); // decisions at 3 and 4 s
        var play = Assert.Single(Plays);
        Assert.Equal((1, 1), (play.Player, play.Card));
        Assert.InRange(play.Z, -18, -13.5f); // the band: 0 to 4 m behind -14

        _battle.Run(2);
        Assert.Equal([1, 1], Plays.Select(again => again.Card));
    }

    [Fact]
    public void It_rests_in_a_pause_and_in_a_replay_and_never_plays_for_a_human()
    {
        Deal(10, Hounds);
        _battle.LocalPlayer.SetEnergyFromServer(10, 0);
        // The human could afford this card, so a play for the wrong player would show up below.
        RoomTest.Deal(_battle.LocalPlayer, 9, Hounds);

        _battle.Room.Pause();
        _battle.Run(2);
        _battle.Room.Resume();
        TestReplay.Pretend(true);
        Computer.FrameMove();
        TestReplay.Pretend(false);
        Assert.False(Computer.GetHandCardByIndex(0)!.IsUsingHandCard);

        // Exactly one play is expected: a second entry, or a player other than 1, fails the
        // comparison.
        _battle.Run(1);
        Assert.Equal([1], Plays.Select(play => (int)play.Player));
    }

    [Fact]
    public void A_skill_waits_for_an_enemy_in_its_reach_and_lands_on_the_crowd()
    {
        _battle.Spawn(0, Palisade, 0, 0); // the skill reaches -3
        Deal(10, Fireball, Hounds);
        _battle.Run(1.1f);
        Assert.Equal([2], Plays.Select(play => play.Card));

        // A lone target against a pair: the middle of the pair is (4.25, -10), and the lone one is
        // about 10 m from it, too far to pass for a hit.
        _battle.Spawn(0, Palisade, -5, -6);
        _battle.Spawn(0, Palisade, 4, -10);
        _battle.Spawn(0, Palisade, 4.5f, -10);
        _battle.Run(1.1f);

        var play = Plays[^1];
        Assert.Equal(1, play.Card);
        Assert.InRange(Vector2.Distance(new(4.25f, -10), new(play.X, play.Z)), 0, 2.5f);
    }

    [Fact]
    public void A_spell_that_buildings_do_not_feel_is_for_toys_alone()
    {
        // Both stand within the reach of -3, so only their being buildings can hold the spell
        // back.
        _battle.Spawn(0, Palisade, -5, -8);
        _battle.Spawn(0, Palisade, -4, -8);
        Deal(10, Frost, Hounds);
        _battle.Run(1.1f);
        Assert.Equal([2], Plays.Select(play => play.Card));

        _battle.Spawn(0, Bear, 5, -8);
        _battle.Run(1.1f);

        var play = Plays[^1];
        Assert.Equal(1, play.Card);
        Assert.InRange(Vector2.Distance(new(5, -8), new(play.X, play.Z)), 0, 2.5f);
    }

    [Fact]
    public void A_card_for_empty_ground_keeps_away_from_the_enemy()
    {
        Own.Row("usecard", Hounds, like: Hounds, ("TargetDensity", SUseCardData.TargetDensityType.Few));
        _battle.Spawn(0, Palisade, -5, -16);
        _battle.Spawn(0, Palisade, 0, -16);

        Deal(10, Hounds);
        _battle.Run(1.1f);

        // The nearer building stands at x 0, so the lower bound asks for at least 4.5 m of
        // distance.
        Assert.InRange(Plays[0].X, 4.5f, 8.25f);
    }

    [Fact]
    public void A_card_stays_in_its_band_behind_the_line()
    {
        Own.Row("usecard", Hounds, like: Hounds, ("FrontLineMin", 3f), ("FrontLineMax", 5f));
        _battle.Spawn(0, Palisade, 0, -14); // the crowd that it would like best
        Deal(10, Hounds);
        _battle.Run(1.1f);
        // The band runs from -19 to -17; the assertion allows half a metre more at either end.
        Assert.InRange(Plays[0].Z, -19.5f, -16.5f); // 3 to 5 m behind -14
    }

    [Fact]
    public void A_skill_with_nothing_else_in_reach_hits_the_base()
    {
        // A BornRange of 0 sets no limit of its own: in FrontLineTests it takes a skill as far as
        // the line goes, 20 m past the middle.
        Own.Row("basecard", Fireball, like: Fireball, ("BornRange", 0));
        _battle.Spawn(0, 801, 3, 20);

        Deal(10, Fireball);
        _battle.Run(1.1f);

        Assert.Equal((3.25f, 20.25f), (Plays[0].X, Plays[0].Z));
    }

    [Fact]
    public void Without_free_ground_or_without_hints_nothing_is_played()
    {
        // Row 9001 gets a basecard entry but no usecard entry, which is the case without hints.
        Own.Row("basecard", 9001, like: Pikemen);
        Deal(10, 9001);
        _battle.Run(1.1f);

        // The hand is emptied first, so that the second half judges only a card with hints, on a
        // grid without a free cell.
        Computer.ClearHandCard();
        RoomTest.Deal(Computer, 2, Pikemen);
        Array.Clear(_battle.Room.StageConfig!.AreaGridData!.Bits);
        _battle.Run(1.1f);

        Assert.Empty(Plays);
    }

    [Fact]
    public void Its_map_can_be_shown_and_goes_with_the_battle()
    {
        Computer.WorkingMap.CreateDebugger("Weights");
        Computer.WorkingMap.CreateDebugger("Weights twice");

        Until(() => Scenes.Find("Weights")!.Get<MeshDrawable>() is { IsVisible: true }, "the map");
        Room.DestoryRoom();
        Frame();

        Assert.Null(Scenes.First<RoomGridMapDebugger>());
        // Nothing is asserted after this call; it has to get through without an exception although
        // the room is already gone.
        Room.Destroy();
    }

    /// <summary>
    /// Cards are numbered from 1 in the order given, so a play of card 2 means the second row
    /// passed here.
    /// </summary>
    private void Deal(float energy, params int[] rows)
    {
        Computer.SetEnergyFromServer(energy, 0);
        foreach (var (index, row) in rows.Index())
            RoomTest.Deal(Computer, index + 1, row);
    }
}
