namespace Meridel.Server;

/// <summary>
/// The units of one battle. The games move them and deal the blows; the board decides what is born and what is dead, and
/// collects that as events for the next key frame.
/// </summary>
internal sealed partial class Board(Stage stage, GameTables tables, BattleClock clock)
{
    private const int MostLiving = byte.MaxValue; // of a player: a report cannot count more
    private const short LastUnit = 2000; // so that a battle's key frames fit into a replay
    private const int GroupPlaces = 8;

    private readonly Dictionary<(int Player, int Unit), Piece> _pieces = []; // the dead, too
    private readonly List<Piece> _living = [];
    private readonly Queue<BattleEvent> _events = new();
    private readonly ushort[] _toldBaseHp = new ushort[2];
    private short _lastUnit = 3; // the lower numbers are those of the stage's own

    public bool HasEvents => _events.Count > 0;

    /// <summary>The living units that the games know of.</summary>
    public IEnumerable<Piece> Announced => _living.Where(piece => piece.IsAnnounced);

    /// <summary>Only who they are: zeros change nothing in a game.</summary>
    public UnitFacts[] ListLiving(int player) =>
        [.. Announced.Where(piece => piece.Player == player).Select(piece => new UnitFacts(piece.Id, 0, 0, 0, 0))];

    public bool HasBase(int player) => BaseOf(player).IsAlive;

    /// <summary>What decides a battle when its time is up, as one of the games sees it.</summary>
    public int PointsOf(int player, int witness) =>
        _living.Where(piece => piece.Player == player && piece.StandsWithStage).Sum(piece => piece.AsSeenBy(witness).Hp);

    public void SetUp()
    {
        for (byte player = 0; player < 2; player++)
        {
            short unit = 0;
            foreach (var placed in stage.UnitsOf(player))
            {
                var front = Vector3.Transform(Vector3.UnitZ, placed.Rotation);
                var place = new Vector2(placed.Position.X, placed.Position.Z);
                var yaw = AsYaw(float.RadiansToDegrees(MathF.Atan2(front.X, front.Z)));
                Add(new Birth(player, ++unit, placed.ExcelId, BirthFlags.WithStage, place) { Yaw = yaw });
            }

            _lastUnit = Math.Max(_lastUnit, unit);
            _toldBaseHp[player] = BaseOf(player).LowestHp;
        }
    }

    /// <summary>Puts a card's units around the point, or casts its skill there.</summary>
    public void Play(byte player, SBaseCardData card, Vector2 point)
    {
        if (card.CardType == CardType.Skill)
        {
            _events.Enqueue(new Birth(player, ++_lastUnit, card.SkillId, BirthFlags.CastsSkill, point));
            return;
        }

        foreach (var (row, offset, delay) in PlacesOf(card.GroupId))
        {
            var place = stage.OnGround(point + offset * stage.Forward(player));
            Bear(new Birth(player, 0, row, BirthFlags.None, place) { Delay = delay });
        }
    }

    /// <summary>The games report hit points apart; for a base the lowest count, and both are told.</summary>
    public void LevelBases()
    {
        for (byte player = 0; player < 2; player++)
        {
            var hp = BaseOf(player).LowestHp;
            if (hp >= _toldBaseHp[player])
                continue;

            _toldBaseHp[player] = hp;
            _events.Enqueue(new BaseHit(player, hp));
        }
    }

    /// <summary>As many as a key frame holds, in the order in which they happened.</summary>
    public BattleEvent[] TakeEvents(ushort birthFrame)
    {
        var events = new BattleEvent[Math.Min(_events.Count, KeyFrame.MostEvents)];
        foreach (ref var next in events.AsSpan())
        {
            next = _events.Dequeue();
            if (next is not Birth birth)
                continue;

            next = birth with { Frame = birthFrame };
            _pieces.GetValueOrDefault((birth.Player, birth.Unit))?.IsAnnounced = true;
        }

        return events;
    }

    private Piece BaseOf(int player) => _pieces[(player, Piece.BaseId)];

    // Gives the unit its number, if there is room for it.
    private void Bear(Birth birth)
    {
        if (_lastUnit < LastUnit && _living.Count(piece => piece.Player == birth.Player) < MostLiving)
            Add(birth with { Unit = ++_lastUnit });
    }

    private void Add(Birth birth)
    {
        var piece = new Piece(birth, tables.Kinds[birth.Row], clock.Frame);
        _pieces.Add((piece.Player, piece.Id), piece);
        _living.Add(piece);
        _events.Enqueue(birth);
    }

    // The filled places of a call group, as one sees them who looks along z.
    private IEnumerable<(int Row, Vector2 Offset, ushort Delay)> PlacesOf(int groupId)
    {
        var group = tables.Groups[groupId];
        for (var number = 1; number <= GroupPlaces; number++)
        {
            if (group.Place(number) is ( > 0 and var row, var x, var z))
                yield return (row, new Vector2(x, z), (ushort)group.Delay(number));
        }
    }

    private static short AsYaw(float degrees) => (short)((MathF.Round(degrees % 360) + 360) % 360);
}
