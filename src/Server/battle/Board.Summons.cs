namespace Meridel.Server;

// Units that are made by units.
internal sealed partial class Board
{
    private const float Doorstep = 1.8f; // metres in front of a producer
    private const int FramesPerSecond = 30; // near enough, and whole seconds then fall on key frames
    private const int LongestBirth = 10 * FramesPerSecond; // with all that follows from it

    public void Take(CallUnit call)
    {
        var piece = Find(call.Player, call.Unit);
        var place = new Vector2(call.X, call.Z);
        var summons = Array.Find(piece.Kind.Summons, known => known.SubSkill == call.SubSkill && known.State == call.State);
        Check.That(summons is { IsAtDeath: false }, "the unit has no such skill");
        Check.That(IsFinite(place) && stage.Contains(place) && float.IsFinite(call.Yaw), "not on the stage");
        Check.That(clock.Frame >= piece.NextSummons.GetValueOrDefault(summons), "it has summoned already");
        if (!piece.IsAlive)
            return;

        // Half the skill's time is allowed for a game that catches up.
        var rest = (int)(Math.Max(summons.CoolDown, 1) * FramesPerSecond / 2);
        piece.NextSummons[summons] = summons.IsAtBirth ? int.MaxValue : clock.Frame + rest;
        Summon(piece, summons, place, AsYaw(call.Yaw));
    }

    /// <summary>Producers never act in the game: their units come from here, with each key frame that is due.</summary>
    /// <param name="within">Frames. A key frame may be a little late, and the next one on time.</param>
    public void Produce(int frame, int within)
    {
        for (var i = 0; i < _living.Count; i++)
        {
            if (_living[i] is not { Kind.Production: { } production } producer)
                continue;

            // Its birth goes out with this key frame.
            if (producer.NextProduction == 0)
                producer.NextProduction = frame + (int)(production.BirthTime * FramesPerSecond);

            if (frame + within <= producer.NextProduction)
                continue;

            producer.NextProduction += (int)(production.ProduceInterval * FramesPerSecond);
            var products = _living.Count(piece => piece.Player == producer.Player && piece.Birth.Creator == producer.Id);
            if (products >= production.ProduceMax)
                continue;

            var door = stage.OnGround(producer.Birth.Place + new Vector2(0, Doorstep * stage.Forward(producer.Player)));
            Bear(MadeBy(producer, production.ProduceID, door, YawToEnemy(producer.Player)));
        }
    }

    // A unit calls its companions once, and that word may have got lost with a connection.
    private void MakeUpForBirth(Piece piece)
    {
        if (clock.Frame - piece.BornAt < LongestBirth)
            return;

        foreach (var summons in piece.Kind.Summons)
        {
            if (summons.IsAtBirth && piece.NextSummons.TryAdd(summons, int.MaxValue))
                Summon(piece, summons, piece.Place, YawToEnemy(piece.Player));
        }
    }

    private void Summon(Piece creator, Summons summons, Vector2 place, short yaw)
    {
        foreach (var (row, offset, delay) in PlacesOf(summons.State))
            Bear(MadeBy(creator, row, place, yaw) with { Offset = offset, Delay = delay });
    }

    private static Birth MadeBy(Piece creator, int row, Vector2 place, short yaw) =>
        new(creator.Player, 0, row, BirthFlags.MadeByUnit, place) { Creator = creator.Id, Yaw = yaw };

    private short YawToEnemy(int player) => AsYaw(stage.Forward(player) > 0 ? 0 : 180);
}
