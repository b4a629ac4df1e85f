namespace Meridel.Server;

/// <summary>A unit, as far as the server knows it: what it has decided, and what the two games have reported.</summary>
internal sealed class Piece
{
    public const int BaseId = 1;

    // Each game tells only what has changed, so each has a picture of its own. By player.
    private readonly UnitFacts[] _facts;
    private readonly bool[] _isReported = new bool[2];
    private int _lastReporter;

    public Piece(Birth birth, UnitKind kind, int frame)
    {
        Birth = birth;
        Kind = kind;
        BornAt = frame;
        var facts = new UnitFacts(birth.Unit, (ushort)kind.Row.HPmax, (ushort)kind.Row.HPmax, birth.Place.X, birth.Place.Y);
        _facts = [facts, facts];
    }

    public Birth Birth { get; }
    public UnitKind Kind { get; }

    public byte Player => Birth.Player;
    public short Id => Birth.Unit;
    public bool IsBase => Id == BaseId;
    public bool StandsWithStage => Birth.Flags.HasFlag(BirthFlags.WithStage);

    // Frames.
    public int BornAt { get; }
    public int? DiedAt { get; set; }
    public int NextProduction { get; set; }

    /// <summary>The frame from which it may summon so again.</summary>
    public Dictionary<Summons, int> NextSummons => field ??= [];

    public bool IsAlive => DiedAt is null;

    /// <summary>Its birth has gone out in a key frame.</summary>
    public bool IsAnnounced { get; set; }

    public UnitFacts Latest => _facts[_lastReporter];

    public Vector2 Place => new(Latest.X, Latest.Z);

    public ushort LowestHp => Math.Min(_facts[0].Hp, _facts[1].Hp);

    public bool IsReportedBy(int player) => _isReported[player];

    public UnitFacts AsSeenBy(int player) => _facts[player];

    public void Report(int player, UnitState state, Stage stage)
    {
        ref var facts = ref _facts[player];
        if (state.HasMaxHp)
            facts = facts with { MaxHp = Math.Min(state.MaxHp, Kind.MostHitPoints) };

        if (state.HasHp)
            facts = facts with { Hp = Math.Min(state.Hp, Kind.MostHitPoints) };

        if (state.HasPosition)
        {
            var place = stage.OnGround(new Vector2(state.X, state.Z));
            facts = facts with { X = place.X, Z = place.Y };
        }

        _isReported[player] = true;
        _lastReporter = player;
    }

    /// <summary>The birth for a game that begins in the middle. Its picture starts from there.</summary>
    public Birth Restore(int player)
    {
        // States don't come back, so what they have added to the hit points goes, too.
        var most = (ushort)Kind.Row.HPmax;
        var hp = Math.Clamp(Latest.Hp, (ushort)1, most); // reports round down, and 0 would tell nothing
        _facts[player] = Latest with { MaxHp = most, Hp = hp };
        _isReported[player] = false;
        return Birth with
        {
            Flags = Birth.Flags | BirthFlags.LivesAlready,
            Place = Place,
            Frame = (ushort)BornAt,
            Delay = 0,
            MaxHp = most,
            Hp = hp,
        };
    }
}
