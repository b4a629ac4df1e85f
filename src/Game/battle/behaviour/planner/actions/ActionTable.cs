/*
 * Holds the fixed data of the actions that send a single kind of command: cost, precedence,
 * command, and the facts given and needed. Each TableAction looks up its row by type when it is
 * built, and its InitAction copies the row into the fields that the search reads. The rows are
 * shared by the actions of all units, so nothing that belongs to one unit can be kept here.
 */
using static Meridel.Fact;
using Act = Meridel.GoapActionType;
using Command = Meridel.AgentActionFactory.ActionType;
using Key = Meridel.PropKey;

namespace Meridel;

/// <param name="Sends">The command that the unit gets.</param>
/// <param name="GivesAtEnd">The action itself writes its fact when it ends, however it ends.</param>
internal sealed record ActionRow(
    Act Type, float Cost, int Precedence, Command Sends, Fact Gives,
    Fact[]? Needs = null, bool Interruptible = false, bool GivesAtEnd = false);

internal static class ActionTable
{
    /// <summary>
    /// Must stay above Rows, because static fields are initialised in textual order. Below it, the
    /// rows would take a default Fact, which reads as "not Idling".
    /// </summary>
    private static readonly Fact NoEvent = EventIs(GoapEventType.None);

    /// <summary>
    /// Gives is a promise to the search. Only with GivesAtEnd does TableAction itself write the
    /// fact to the unit.
    /// </summary>
    private static readonly ActionRow[] Rows =
    [
        new(Act.AttackTarget, 2, 0, Command.AttackTarget, Not(Key.AttackTarget),
            Needs: [Is(Key.InAttackRange), Is(Key.LookAtAttackTarget)]),
        new(Act.GoToAttackRange, 3, 70, Command.Goto, Is(Key.InAttackRange), Interruptible: true),
        new(Act.LookAtAttackTarget, 1, 95, Command.Rotate, Is(Key.LookAtAttackTarget), Interruptible: true),
        new(Act.LookAtDesiredTarget, 1, 95, Command.Rotate, Is(Key.LookAtDesiredTarget), Interruptible: true),

        new(Act.GoTo, 5, 70, Command.Goto, Is(Key.AtTargetPos), Interruptible: true, GivesAtEnd: true),
        new(Act.Move, 5, 30, Command.Move, Is(Key.AtTargetPos), Interruptible: true),
        new(Act.Follow, 1, 90, Command.Goto, Not(Key.Follow), GivesAtEnd: true),
        new(Act.Return, 1, 90, Command.Goto, Not(Key.Return), GivesAtEnd: true),
        new(Act.Charge, 1, 100, Command.Charge, Not(Key.Charge)),

        new(Act.Born, 1, 90, Command.Born, Not(Key.InBorn), GivesAtEnd: true),
        new(Act.PlayAnim, 1, 100, Command.PlayAnim, Not(Key.PlayAnim), GivesAtEnd: true),
        new(Act.Frz, 1, 100, Command.Frz, Not(Key.InFrz), GivesAtEnd: true),

        new(Act.Injury, 1, 100, Command.Injury, NoEvent),
        new(Act.Knockback, 1, 100, Command.Knockback, NoEvent),
        new(Act.Pull, 1, 100, Command.Pull, NoEvent),
        new(Act.Death, 0, 100, Command.Death, NoEvent),
    ];

    /// <summary>
    /// A type needs a row before its TableAction can be used. Without one, as for SwitchWeapon,
    /// Find yields null and InitAction fails on Row.Cost.
    /// </summary>
    public static ActionRow RowOf(Act type) => Array.Find(Rows, row => row.Type == type)!;
}
