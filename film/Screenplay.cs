/*
 * Stages a battle and films it. The constructor starts it, hides the interface, takes the camera
 * from the game and places the first units; Play then goes through the shots. For each frame it
 * runs the cues that are due, places the camera, steps the battle and hands the frame's number to
 * the caller, who records it. Cue times count from the first frame of Play, across all shots.
 */
using Whole.Tests;

namespace Film;

/// <summary>What happens in the movie, and how it is seen. The battle is a real one; nobody but the director hurries it.</summary>
internal sealed class Screenplay : IDisposable
{
    // Rows of "npcdata".
    private const int Pikeman = 101, Archer = 102, Captain = 103, Piper = 104, Lancer = 105, GooseGirl = 106;
    private const int Ram = 111, Catapult = 112, Tank = 113, Hound = 121, Boar = 122, Bear = 123;
    private const int FireRain = 141;

    private const int Blue = 0, Red = 1;
    private static readonly Vector3 Tower = new(5, 0, -16); // red's, to the right

    // Blue's base stands at z 20, red's at z -20.
    private static readonly Shot[] Shots =
    [
        // The army sets out,
        new(2.6f, 38, new(-3.2f, 1.1f, 6.2f), new(-4, 1.6f, 3.6f), new(0.2f, 1.1f, 12), new(0.4f, 1, 9)),
        // meets the other one,
        new(2.8f, 36, new(-8.5f, 1.7f, 2.5f), new(-6, 1.5f, -1.5f), new(0, 0.8f, 0.5f), new(0, 0.9f, 0)),
        // brings down a tower
        new(2.5f, 42, new(-1.5f, 1.2f, -10.5f), new(-0.5f, 2.2f, -11), new(5, 1.6f, -16), new(5, 1.6f, -16)),
        // and the castle.
        new(3.5f, 40, new(1.6f, 2.2f, -8), new(0, 3, -5), new(0, 2, -20), new(0, 4.1f, -20)),
    ];

    private readonly TestBattle _battle;
    private readonly Camera _camera;
    /// <summary>
    /// Sorted by time, since Play looks only at the first one: a cue behind a later one would wait
    /// for it. Play empties the queue, so the cues run once.
    /// </summary>
    private readonly Queue<(float Time, Action Act)> _cues;

    public Screenplay(HeadlessGame game)
    {
        game.GoToCity();
        GraphicsDetailsUtil.SetupGfxQuality(GraphicsDetailsUtil.EQuality.High, bSaveChange: false);
        // Holds every kind that the scenes below add or cast; a new kind there belongs here too.
        int[] cast = [Pikeman, Archer, Captain, Piper, Lancer, GooseGirl, Ram, Catapult, Tank, Hound, Boar, Bear, FireRain];
        _battle = TestBattle.Start(buildings: true, cards: cast);
        // The cuts lie near 2.6, 5.4 and 7.9 seconds. The troops at the tower and the castle come
        // at 3.4 and 7.3, before the shots that show them, so nobody is seen appearing.
        _cues = new([
            (0, () => Extras.Sound("horn")),
            (3.4f, BesiegeTower),
            (5.7f, () => _battle.Cast(Blue, FireRain, 4.4f, -14.5f)),
            (6.8f, () => Kill(TowerOf(Red))),
            (7.3f, StormCastle),
            (8.5f, BlastCastle),
            (8.7f, () => _battle.Room.GetPlayer(Red)!.KillBase()),
            (9.2f, Title.Drop),
            (9.4f, () => Extras.Sound("hit_wood")),
            (9.6f, () => Extras.Sound("win")),
        ]);

        // Copied first, as switching a canvas off may change Running during the loop. The title
        // makes its own canvas later, so it stays visible.
        foreach (var canvas in Canvas.Running.ToArray())
            canvas.Node.Active = false;

        // From here on the shots place the camera and set its field of view in each frame, and
        // these two must not work against them.
        ZoomCam.Instance!.Enabled = false;
        _camera = Camera.Main!;
        _camera.Node.Get<KeepViewWidth>()!.Enabled = false;
        _camera.Near = 0.3f;
        _camera.Background = new(0.66f, 0.86f, 0.95f); // from above there is no sky

        SetOut();
        // These steps are outside of Play, so they are neither filmed nor counted in the cue
        // times.
        _battle.Step(40); // until all are born
    }

    /// <summary>Counts the frames, each once it is drawn.</summary>
    public IEnumerable<int> Play()
    {
        var frame = 0;
        foreach (var shot in Shots)
        {
            // Starts at 0 in each shot, while frame runs on: the camera follows the shot's own
            // time, the cues that of the whole movie.
            for (var passed = 0f; passed < shot.Seconds; passed += Clock.StepLength)
            {
                while (_cues.TryPeek(out var cue) && cue.Time <= frame * Clock.StepLength)
                    _cues.Dequeue().Act();

                shot.Show(_camera, passed / shot.Seconds);
                _battle.Step();
                yield return frame++;
            }
        }
    }

    public void Dispose() => _battle.Dispose();

    private void SetOut()
    {
        // The first group stands around z 12, where the first shot aims.
        Add(Blue, (Captain, 0, 11), (Pikeman, -1.3f, 12), (Pikeman, 1.3f, 12), (Pikeman, -2.6f, 12.6f), (Pikeman, 2.6f, 12.6f),
            (GooseGirl, -1.5f, 14.5f), (Piper, 1.4f, 14.2f), (Bear, 3.6f, 14.5f), (Tank, -3.6f, 15), (Lancer, 0, 15.5f));

        // These meet in the middle when the first shot ends.
        Add(Blue, (Pikeman, -1, 5.2f), (Pikeman, 0.6f, 5), (Pikeman, 2.2f, 5.2f), (Archer, 1.4f, 7), (Archer, 3.4f, 7), (Ram, 3.8f, 5.4f), (Boar, -2.4f, 5));
        Add(Red, (Pikeman, -1, -5.2f), (Pikeman, 0.6f, -5), (Pikeman, 2.2f, -5.2f), (Archer, -2, -7.4f), (Archer, 1, -7.4f),
            (Hound, -2.6f, -7), (Hound, 3.4f, -7), (Captain, 0, -6.4f), (Catapult, 2, -9));
    }

    private void BesiegeTower()
    {
        Add(Blue, (Bear, 3.2f, -12), (Pikeman, 4.6f, -12), (Pikeman, 6, -12), (Tank, 2.4f, -10.5f));
        Add(Red, (Pikeman, 3.4f, -15), (Archer, 6.6f, -15));
    }

    private void StormCastle() =>
        Add(Blue, (Captain, 2.4f, -13.5f), (Pikeman, -1.8f, -13.5f), (Pikeman, 3.6f, -14), (Lancer, -2.8f, -14.4f), (Ram, 0, -16));

    private static void BlastCastle()
    {
        // In front of red's base at z -20, on the side from which the last shot looks.
        Extras.Effect("Keg_Blast", -1.3f, 1, -18.2f);
        Extras.Effect("Keg_Blast", 1.4f, 1.6f, -18.2f);
        Extras.Effect("Keg_Blast", 0, 2.6f, -18.2f);
        Extras.Effect("Building_Fall", 0, 1, -18);
        Extras.Sound("blast");
    }

    /// <summary>
    /// The unit nearest to the known place. OfType drops entries without an agent; the player must
    /// have at least one, since MinBy gives null for none.
    /// </summary>
    private Agent TowerOf(int player) =>
        _battle.Room.GetPlayer(player)!.Units.Select(entry => entry.Unit.Agent).OfType<Agent>().MinBy(unit => Vector3.Distance(unit.Position, Tower))!;

    /// <summary>
    /// One more than full health: for 500 it passes -501, which outweighs whatever is left.
    /// </summary>
    private static void Kill(Agent unit) => unit.SetCurHP(Blue, -1, 1, -unit.MaxHP - 1, false);

    private void Add(int player, params (int Kind, float X, float Z)[] toys)
    {
        foreach (var (kind, x, z) in toys)
            _battle.Add(player, kind, x, z);
    }
}
