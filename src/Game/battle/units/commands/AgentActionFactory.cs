/*
 * Keeps a queue of spare commands for each type and one list of those handed out. Create takes a
 * spare or makes a new command, and appends it to the list; Return takes it out and queues it
 * again. Each command carries its own list position in Index, so returning one needs no search.
 * Nothing here locks, so calls must not overlap on several threads.
 */
using System.Diagnostics;

namespace Meridel;

/// <summary>Hands out commands and takes them back, the longest unused of each type first.</summary>
public static class AgentActionFactory
{
    public enum ActionType
    {
        AttackTarget, Born, Death, Knockback, Goto, Idle, Injury, Move, Rotate, Pull, Charge, PlayAnim, Frz, Count,
    }

    /// <summary>Those handed out, in no order.</summary>
    public static readonly List<AgentAction> ActionsInAction = [];

    /// <summary>By type.</summary>
    public static readonly Queue<AgentAction>[] UnusedActions = new Queue<AgentAction>[(int)ActionType.Count];

    static AgentActionFactory()
    {
        for (var i = 0; i < UnusedActions.Length; i++)
            UnusedActions[i] = new Queue<AgentAction>();
    }

    public static AgentAction? Create(ActionType type)
    {
        // Count is turned away too: it is the length of the array, one past the last queue.
        if (type is < 0 or >= ActionType.Count)
        {
            Repo.LogError("Unknown AgentAction!");
            return null;
        }

        var action = UnusedActions[(int)type].TryDequeue(out var spare) ? spare : Make(type);
        // Clears only what the type's own Reset covers: a reused go-to still has its old
        // FinalPosition until the caller sets one.
        action.Reset();
        action.SetActive();
        action.Index = ActionsInAction.Count;
        ActionsInAction.Add(action);
        return action;
    }

    /// <summary>One that is not handed out stays as it is: queued twice, it would serve two units at once.</summary>
    public static void Return(AgentAction? action)
    {
        if (action is not { Index: >= 0 })
            return;

        Debug.Assert(ActionsInAction[action.Index] == action, "A command does not know its place in the list");
        // The last command fills the gap, so nothing shifts: with four out, returning number 1
        // moves number 3 there. If the returned one is itself last, it just overwrites itself
        // before the removal.
        var last = ActionsInAction[^1];
        last.Index = action.Index;
        ActionsInAction[action.Index] = last;
        ActionsInAction.RemoveAt(ActionsInAction.Count - 1);

        action.Index = -1;
        action.Version++;
        action.SetUnused();
        UnusedActions[(int)action.Type].Enqueue(action);
    }

    /// <summary>
    /// A new type needs an arm here, or its first Create throws.
    /// </summary>
    private static AgentAction Make(ActionType type) => type switch
    {
        ActionType.AttackTarget => new AgentActionAttackTarget(),
        ActionType.Born => new AgentActionBorn(),
        ActionType.Death => new AgentActionDeath(),
        ActionType.Knockback => new AgentActionKnockback(),
        ActionType.Goto => new AgentActionGoTo(),
        ActionType.Idle => new AgentActionIdle(),
        ActionType.Injury => new AgentActionInjury(),
        ActionType.Move => new AgentActionMove(),
        ActionType.Rotate => new AgentActionRotate(),
        ActionType.Pull => new AgentActionPull(),
        ActionType.Charge => new AgentActionCharge(),
        ActionType.PlayAnim => new AgentActionPlayAnim(),
        ActionType.Frz => new AgentActionFrz(),
        _ => throw new ArgumentOutOfRangeException(nameof(type)),
    };
}
