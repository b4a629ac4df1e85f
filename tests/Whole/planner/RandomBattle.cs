using Meridel.Server;

namespace Whole.Tests;

internal enum Players
{
    /// <summary>Both play any card as soon as they can pay, anywhere behind their front lines, and cast spells at some foe.</summary>
    Careless,
    Computers,
    /// <summary>Player 0 does nothing.</summary>
    ComputerAlone,
    /// <summary>Player 0 has one of the decks that everybody begins with, and plays clumsily; the other one is the computer.</summary>
    Newcomer,
}

/// <summary>A whole battle of two random decks that follows from one seed.</summary>
internal sealed class RandomBattle : IDisposable
{
    private const int LastFrame = 5454; // 180 s

    private readonly Random _random;
    private readonly TestBattle _battle;
    private readonly Referee _referee;
    private readonly Board _board;
    private readonly Hand[] _hands;
    private readonly int[] _nextPlace = [0, 0];
    private readonly bool _hasNewcomer;
    private int _lastCard;
    private int _newcomersFrame; // when he plays again

    /// <param name="gain">Energy that comes to player 1 in a second.</param>
    public RandomBattle(int seed, Players players = Players.Careless, float gain = Hand.EnergyPerSecond)
    {
        var (tables, random) = (HeadlessGame.Current.Server.Tables, _random = new Random(seed));
        _hasNewcomer = players == Players.Newcomer;
        Decks = [_hasNewcomer ? FirstDeck(tables) : tables.RandomDeck(random), tables.RandomDeck(random)];
        _hands =
        [
            NewHand(Decks[0], isComputers: players is Players.Computers or Players.ComputerAlone),
            NewHand(Decks[1], isComputers: players != Players.Careless, gain),
        ];

        _battle = TestBattle.Start(seed, cards: [.. Decks[0].Union(Decks[1])], allComputers: players == Players.Computers);
        _referee = new Referee(_battle) { BeforeKeyFrame = players == Players.Careless ? PlayBoth : null, CardPlayed = Answer };
        _board = _referee.Board;
        for (var place = 0; players != Players.Careless && place < Hand.Size; place++)
        {
            Deal(0, place);
            Deal(1, place);
        }
    }

    public int[][] Decks { get; }

    public int Frame => _referee.Frame;

    /// <summary>The cards that each side has played.</summary>
    public List<SBaseCardData>[] Played { get; } = [[], []];

    public bool HasBaseFallen => !_board.HasBase(0) || !_board.HasBase(1);

    public bool IsOver => Frame >= LastFrame || HasBaseFallen;

    /// <summary>When it is over; null for a draw.</summary>
    public int? Winner => (PointsOf(0) - PointsOf(1)) switch { > 0 => 0, < 0 => 1, _ => null };

    /// <summary>Those of both sides that live.</summary>
    public IEnumerable<Agent> Units => _referee.UnitsOf(0).Concat(_referee.UnitsOf(1));

    public void Step()
    {
        _referee.Step();
        if (_hasNewcomer && Frame >= _newcomersFrame)
            PlayClumsily();
    }

    public void Dispose() => _battle.Dispose();

    private int[] FirstDeck(GameTables tables)
    {
        int[] cards = [.. tables.FirstDecks[_random.Next(tables.FirstDecks.Length)].Cards];
        _random.Shuffle(cards);
        return cards;
    }

    private Hand NewHand(int[] deck, bool isComputers, float gain = Hand.EnergyPerSecond)
    {
        var rows = deck.Select(card => HeadlessGame.Current.Server.Tables.Cards[card]);
        var hand = new Hand(rows, Hand.FirstEnergy, isComputers) { Gain = gain };
        hand.Fill(() => ++_lastCard);
        return hand;
    }

    private int PointsOf(int player) => _board.HasBase(player) ? _board.PointsOf(player, witness: 0) : 0;

    /// <returns>The place of the new card.</returns>
    private int Play(byte player, int place, Vector2 point)
    {
        var card = _hands[player].Cards[place].Row;
        _board.Play(player, card, _referee.Stage.InPlayArea(point));
        Played[player].Add(card);
        return _hands[player].Play(place, Frame, ++_lastCard);
    }

    // What the server and the scripts do between them when a game asks for a card.
    private void Answer(PlayHandCard request)
    {
        var place = _hands[request.Player].Cards.FindIndex(card => card.Number == request.Card);
        Assert.True(_hands[request.Player].CanPay(place, Frame), $"Player {request.Player} plays a card that he cannot pay");
        var newPlace = Play(request.Player, place, new Vector2(request.X, request.Z));
        _battle.Room.GetPlayer(request.Player)!.RemoveHandCard(request.Card);
        Deal(request.Player, newPlace);
    }

    private void Deal(int player, int place)
    {
        var (side, (number, row)) = (_battle.Room.GetPlayer(player)!, _hands[player].Cards[place]);
        var card = new RoomCard
        {
            PlayerId = player,
            CardId = number,
            ExcelId = row.IDCard,
            TableData = row,
            Cost = row.Cost,
            CallGroupId = row.GroupId,
            BindSkillId = row.SkillId,
        };
        side.AddHandCard(card, place);
        side.EnergyIncreaseSpeed = _hands[player].Gain;
        side.SetEnergyFromServer(Math.Max(_hands[player].EnergyAt(Frame), 0), (ushort)Math.Max(Frame, 1));
    }

    // Every 2 to 6 s any card that he can pay, anywhere on the ground that is bright for it.
    private void PlayClumsily()
    {
        _newcomersFrame = Frame + _random.Next(60, 180);
        var side = _battle.LocalPlayer;
        var cards = _hands[0].Cards.FindAll(card => card.Row.Cost <= side.GetEnergy());
        if (cards.Count == 0)
            return;

        var card = cards[_random.Next(cards.Count)].Number;
        side.SelectHandCard(card);
        if (SomeFreePlace(side.PlayerId) is { } point)
            side.UseHandCard(card, new Vector3(point.X, 0, point.Y));

        side.DeselectHandCard(card);
    }

    private void PlayBoth()
    {
        PlayCarelessly(0);
        PlayCarelessly(1);
    }

    private void PlayCarelessly(byte player)
    {
        var (hand, place) = (_hands[player], _nextPlace[player]);
        var card = hand.Cards[place].Row;
        if (hand.EnergyAt(Frame) < card.Cost)
            return;

        _nextPlace[player] = _random.Next(Hand.Size);
        if ((card.CardType == CardType.Skill ? SomeUnitFor(card, player) : SomeFreePlace(player)) is not { } point)
            return;

        Play(player, place, point);
    }

    private Vector2? SomeUnitFor(SBaseCardData spell, int player)
    {
        var isForFoes = TableTool.GetUseCardData(spell.IDCard)!.Target == SUseCardData.TargetType.Opposed;
        var units = _referee.UnitsOf(isForFoes ? 1 - player : player).Where(unit => unit.MoveableObject).ToArray();
        return units.Length > 0 && units[_random.Next(units.Length)].Position is var at ? new Vector2(at.X, at.Z) : null;
    }

    private Vector2? SomeFreePlace(int player)
    {
        var side = _battle.Room.GetPlayer(player)!;
        var x = Mathfx.Lerp(-8, 8, _random.NextSingle());
        var z = Mathfx.Lerp(side.NearestPlayCardPosition, side.FarthestPlayCardPosition, _random.NextSingle());
        return _battle.Room.StageConfig!.IsPositionOccupied(new Vector3(x, 0, z)) ? null : new Vector2(x, z);
    }
}
