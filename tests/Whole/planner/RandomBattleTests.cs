using System.Diagnostics;
using System.Globalization;
using Xunit.Abstractions;

namespace Whole.Tests;

public sealed class RandomBattleTests(ITestOutputHelper output) : WholeGame
{
    /// <summary>Set in a process of its own: where the course of its battle goes.</summary>
    private const string CourseFile = "MERIDEL_COURSE_FILE";

    /// <summary>A few; for more set MERIDEL_SEEDS to the first and the last, such as "1-200".</summary>
    public static TheoryData<int> Seeds => Environment.GetEnvironmentVariable("MERIDEL_SEEDS")?.Split('-') is [var first, var last]
        ? [.. Enumerable.Range(Number(first), Number(last) - Number(first) + 1)]
        : [1, 2, 3];

    [Theory]
    [MemberData(nameof(Seeds))]
    public void Nobody_is_stuck_or_idle_beside_a_foe(int seed)
    {
        using var battle = new RandomBattle(seed);
        // Who steps aside and back in a crowd does not run on the spot, but must get through in the end.
        var (onSpot, stuck, jostled, idle) = (new Spells(within: 0.25f), new Spells(within: 1), new Spells(within: 3.5f), new Spells());
        while (!battle.IsOver)
        {
            battle.Step();
            var units = battle.Units.ToArray();
            foreach (var unit in units)
            {
                var isFree = !IsBusy(unit) && unit.AttributeBasic.SearchRange > 0; // a goose waits for its mistress
                var shouldWalk = isFree && unit.MoveableObject && !(stuck.SoFar(unit) > 2 && IsWalledIn(unit));
                onSpot.Note(unit, battle.Frame, shouldWalk && unit.AnimFsm.CurrentState is AnimStateGoTo);
                stuck.Note(unit, battle.Frame, shouldWalk);
                jostled.Note(unit, battle.Frame, shouldWalk);
                idle.Note(unit, battle.Frame, isFree && Array.Exists(units, other => CanStrike(unit, other)));
            }
        }

        output.WriteLine($"seed {seed}: {battle.Frame} frames; on the spot {onSpot}; stuck {stuck}; jostled {jostled}; idle {idle}");
        Assert.True(stuck.Longest > 0, "Nobody came to walk");

        // A toy rests after 1.6 s on the spot. A crowd has held one up within a metre for 8 s, and near one place for 15.
        // Who stays longer runs against a gap that is too narrow, or to and fro behind friends who leave no room to strike.
        Assert.True(onSpot.Longest < 2, $"Ran on the spot for {onSpot}");
        Assert.True(stuck.Longest < 9, $"Stuck for {stuck}");
        Assert.True(jostled.Longest < 17, $"Jostled for {jostled}");
        Assert.True(idle.Longest < 2, $"Idle beside a foe for {idle}");
    }

    [Fact]
    public void The_same_seed_gives_the_same_battle_whatever_came_before()
    {
        var first = Course(seed: 104, frames: 3600);
        var other = Course(seed: 5, frames: 611);
        var again = Course(seed: 104, frames: 3600);

        AssertSame(first, again);
        Assert.NotEqual(first[600], other[600]);
    }

    /// <summary>It is fought in two new processes. One has to do without all newer instructions, as on an old processor.</summary>
    [Fact]
    public void Every_processor_fights_the_same_battle()
    {
        if (Environment.GetEnvironmentVariable(CourseFile) is { } file)
            File.WriteAllLines(file, Course(seed: 104, frames: 1200));
        else
            AssertSame(CourseInNewProcess(newerInstructions: true), CourseInNewProcess(newerInstructions: false));
    }

    private string[] CourseInNewProcess(bool newerInstructions)
    {
        var file = Path.GetTempFileName();
        string[] arguments =
            ["vstest", GetType().Assembly.Location, $"--TestCaseFilter:FullyQualifiedName~{nameof(Every_processor_fights_the_same_battle)}"];
        using var process = Process.Start(new ProcessStartInfo("dotnet", arguments)
        {
            RedirectStandardOutput = true,
            Environment = { ["DOTNET_EnableHWIntrinsic"] = newerInstructions ? "1" : "0", [CourseFile] = file },
        })!;
        output.WriteLine(process.StandardOutput.ReadToEnd());
        var course = File.ReadAllLines(file);
        File.Delete(file);
        Assert.NotEmpty(course);
        return course;
    }

    private static void AssertSame(IReadOnlyList<string> course, IReadOnlyList<string> other)
    {
        var same = course.Zip(other).TakeWhile(step => step.First == step.Second).Count();
        Assert.True(
            same == course.Count && same == other.Count,
            $"Step {same}:\n{course.ElementAtOrDefault(same)}\n{other.ElementAtOrDefault(same)}");
    }

    private static List<string> Course(int seed, int frames)
    {
        using var battle = new RandomBattle(seed);
        var course = new List<string>();
        while (battle.Frame < frames && !battle.IsOver)
        {
            battle.Step();
            course.Add(string.Join(' ', battle.Units.Select(unit => $"{unit.UnitId}:{unit.HP}{unit.Position}")));
        }

        return course;
    }

    private static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);

    // It strikes, or something holds it.
    private static bool IsBusy(Agent unit) =>
        unit.AnimFsm.CurrentState is { } state && !state.IsFinished()
        && state is AnimStateAttackTarget or AnimStateFrz or AnimStateInjury or GlidingState;

    /// <summary>Buildings and units that stand leave its body no way to get 4 m off. Others who walk are no excuse.</summary>
    private static bool IsWalledIn(Agent unit)
    {
        const float Stride = 0.1f, Gap = 0.1f; // metres; paths keep the gap
        const float Press = 0.4f; // metres from where it stands; it may be pressed against something, and can step off that
        var seen = new HashSet<(int, int)>();
        var open = new Stack<(int X, int Z)>([(0, 0)]);
        while (open.TryPop(out var at))
        {
            if (new Vector2(at.X, at.Z).Length() * Stride > 4)
                return false;

            foreach (var (x, z) in new[] { (at.X + 1, at.Z), (at.X - 1, at.Z), (at.X, at.Z + 1), (at.X, at.Z - 1) })
            {
                var place = unit.Position + new Vector3(x, 0, z) * Stride;
                var isNear = new Vector2(x, z).Length() * Stride < Press;
                var isGround = !float.IsNaN(PathGrid.Active!.HeightAt(new Vector2(place.X, place.Z)));
                if (isGround && seen.Add((x, z)) && (isNear || !Space.TouchesSphere(place, unit.Radius + Gap, unit.LayerMaskObstacle)))
                    open.Push((x, z));
            }
        }

        return !unit.NavGridAgent!.IsObstacleEnable(); // who stands by himself meets his own obstacle
    }

    private static bool CanStrike(Agent unit, Agent other) =>
        unit.IsBorned && other.Camp != unit.Camp && other.IsBorned && !other.IsFlag()
        && !other.AttributeEffect._statusManager.HaveStatus(StatusType.EffectSwitchStatusCannotBeSearch)
        && unit.SkillManager.GetSkill(0)?.SubSkillData?.AttackDistance is { } reach
        && TargetManager.SqrDistanceToBody(unit, other) < reach * reach;

    /// <summary>The longest time for which something was true of one unit, while it stayed within so many metres.</summary>
    private sealed class Spells(float within = float.MaxValue)
    {
        private readonly Dictionary<(Agent, int), (int Frame, Vector3 Place)> _since = [];
        private int _frame;
        private string _who = "nobody";

        public float Longest { get; private set; }

        public float SoFar(Agent unit) =>
            _since.TryGetValue((unit, unit.Life), out var since) ? (_frame - since.Frame) * Clock.StepLength : 0;

        public void Note(Agent unit, int frame, bool isTrue)
        {
            _frame = frame;
            var life = (unit, unit.Life);
            if (!isTrue || !_since.TryGetValue(life, out var since) || Mathfx.Distance(since.Place, unit.Position) > within)
                _since[life] = since = (frame, unit.Position);

            var seconds = (frame - since.Frame) * Clock.StepLength;
            if (seconds <= Longest)
                return;

            Longest = seconds;
            _who = $"{unit.Name} {unit.UnitId} at {unit.Position:F1} in {unit.AnimFsm.CurrentState} until frame {frame}";
        }

        public override string ToString() => $"{Longest:F1} s: {_who}";
    }
}
