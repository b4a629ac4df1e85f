namespace Meridel.Server;

// What the games say of the units. Both simulate both armies, so the first word of a death counts.
internal sealed partial class Board
{
    public void Take(KillUnit report)
    {
        var place = new Vector2(report.X, report.Z);
        Check.That(IsFinite(place) && report.DeathType is >= DeathType.Default and < DeathType.Count, "no such death");
        var piece = Find(report.Player, report.Unit);
        var death = new Death(piece.Player, piece.Id, report.DeathType);
        if (report is { AttackerPlayer: 0 or 1, Attacker: > 0 and <= short.MaxValue })
            death = death with { AttackerPlayer = report.AttackerPlayer, Attacker = (short)report.Attacker };

        Kill(piece, death, stage.OnGround(place));
    }

    public void Take(byte reporter, UnitReport report)
    {
        // Nothing of a report is believed before all of it is checked.
        Check.That(report.Armies is [{ Player: 0 }, { Player: 1 }], "not the two armies");
        var states = new Dictionary<Piece, UnitState>();
        foreach (var army in report.Armies)
        {
            foreach (var state in army.Units.Where(state => !state.IsSkill))
            {
                Check.That(IsFinite(new Vector2(state.X, state.Z)), "a place that is no number");
                states[Find(army.Player, state.Unit)] = state;
            }
        }

        foreach (var piece in _living.ToArray())
        {
            var isListed = states.TryGetValue(piece, out var state);
            if (isListed && !state.IsDead)
            {
                piece.Report(reporter, state, stage);
                MakeUpForBirth(piece);
            }
            else if (isListed || piece.IsReportedBy(reporter))
            {
                // The word of its death was lost with a connection.
                Kill(piece, new Death(piece.Player, piece.Id, DeathType.Default), piece.Place);
            }
        }
    }

    /// <summary>A unit that the games have been told of, alive or dead.</summary>
    public Piece Find(int player, int unit) =>
        _pieces.GetValueOrDefault((player, unit)) is { IsAnnounced: true } piece
            ? piece
            : throw new InvalidDataException($"player {player} has no unit {unit}");

    /// <summary>
    /// The advance that the player's front line cannot have passed, whatever his game says: his units cannot have run
    /// farther. It is generous, since charges, blows and hasty tunes carry units beyond their pace.
    /// </summary>
    public float ReachOf(int player)
    {
        const float Haste = 2, Slack = 2; // a factor, and metres

        var reach = stage.NearestLine;
        foreach (var piece in _pieces.Values.Where(piece => piece.Player == player && !piece.IsBase))
        {
            var end = piece.DiedAt ?? clock.Frame;
            var run = Seconds(end - piece.BornAt) * piece.Kind.Row.MoveSpeed * Haste;
            var line = Math.Min(stage.Advance(player, piece.Birth.Place.Y) + run, stage.FarthestLine);
            reach = Math.Max(reach, line - Seconds(clock.Frame - end) * stage.RetreatSpeed / Haste);
        }

        return reach + Slack;
    }

    private void Kill(Piece piece, Death death, Vector2 place)
    {
        if (!piece.IsAlive)
            return;

        piece.DiedAt = clock.Frame;
        _living.Remove(piece);
        _events.Enqueue(death);

        // The game tells nothing of these: the one who would has died.
        foreach (var summons in piece.Kind.Summons.Where(summons => summons.IsAtDeath))
            Summon(piece, summons, place, YawToEnemy(piece.Player));
    }

    private static bool IsFinite(Vector2 point) => float.IsFinite(point.X) && float.IsFinite(point.Y);

    private static float Seconds(int frames) => (float)BattleClock.TimeOf(frames).TotalSeconds;
}
