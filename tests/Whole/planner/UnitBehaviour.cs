/*
 * Gives tests a running battle and the helpers to place units, let time pass and see what a unit
 * is about. A script wrapped around the goal factory notes each goal as it is made, and ActiveGoal
 * and GoalOf search that list. The wrapper has to be in place before the first unit is spawned, as
 * goals made earlier would not be found.
 */
namespace Whole.Tests;

/// <summary>A test of what single units do on the empty stage. Player 0's units look along -z, player 1's along +z.</summary>
public abstract class UnitBehaviour : WholeGame
{
    protected const int Pikeman = 101, Captain = 103, Piper = 104, Lancer = 105, GooseGirl = 106, Sapper = 107;
    protected const int Hound = 121, Watchtower = 131, Palisade = 132, Base = 801;

    private const string NoteGoals = """
        local note = G.noteGoal
        ScriptOverrides.Set('GoapGoalFactory.Create', function(goalType, agent)
          local goal = ScriptOverrides.Original('GoapGoalFactory.Create', goalType, agent)
          if goal then note(goal) end
          return goal
        end)
        """;

    private readonly List<GoapGoal> _goals = []; // of all units

    protected UnitBehaviour()
    {
        Battle = TestBattle.Start();
        // The script copies noteGoal into a local as it runs, so the delegate has to be there
        // first.
        LuaManager.SharedEnv["noteGoal"] = ScriptValue.From<Action<GoapGoal>>(_goals.Add);
        Own.Run(NoteGoals);
    }

    private protected TestBattle Battle { get; }

    public override void Dispose()
    {
        Battle.Dispose();
        base.Dispose();
    }

    /// <summary>A unit that is born and has nowhere to go.</summary>
    protected Agent Stand(int player, int npcId, float x = 0, float z = 0)
    {
        var unit = Battle.Spawn(player, npcId, x, z);
        // Cleared before the birth is over, so that the unit does not march off as soon as it can.
        unit.BlackBoard.Destination = Vector3.Zero;
        Until(() => unit.IsBorned, "the birth", 5);
        Frame();
        return unit;
    }

    protected static bool IsIn<T>(Agent unit) where T : AnimState => unit.AnimFsm.CurrentState is T;

    /// <summary>
    /// Throws if two goals of one unit are active at once, so each look also checks that there is
    /// at most one.
    /// </summary>
    protected GoapGoal? ActiveGoal(Agent unit) => _goals.SingleOrDefault(goal => goal.Agent == unit && goal.Active);

    protected GoapGoalType? GoalOf(Agent unit) => ActiveGoal(unit)?.GoalType;

    protected static string StateOf(Agent unit) => unit.AnimFsm.CurrentState!.GetType().Name["AnimState".Length..];

    /// <summary>Each value that is seen in that time, as often as it comes anew.</summary>
    protected static string Watch(float seconds, Func<object?> look)
    {
        var seen = new List<string>();
        for (var time = 0f; time < seconds; time += Clock.StepLength)
        {
            Frame();
            // Null is passed over and does not end a value: A, null, A gives a single "A".
            if (look()?.ToString() is { } value && value != seen.LastOrDefault())
                seen.Add(value);
        }

        return string.Join(' ', seen);
    }

    protected static int StepsUntil(Func<bool> isDone, string what)
    {
        // The first check raises this to 0, so something that is true at once takes 0 steps.
        var steps = -1;
        Until(() => ++steps >= 0 && isDone(), what, 20);
        return steps;
    }

    protected static void AssertAt(float x, float z, Agent unit, float within = 0.001f) =>
        Assert.True(Mathfx.Distance(new Vector3(x, 0, z), unit.Position) <= within, $"{unit.Name} is at {unit.Position}");

    /// <summary>A command past the planner.</summary>
    protected static T Command<T>(Agent unit, AgentActionFactory.ActionType type, Action<T>? fill = null) where T : AgentAction
    {
        var command = (T)AgentActionFactory.Create(type)!;
        // Filled before it is handed over, as the manager may act on it at once.
        fill?.Invoke(command);
        unit.AgentActionManager.ActionAdd(command);
        return command;
    }
}
