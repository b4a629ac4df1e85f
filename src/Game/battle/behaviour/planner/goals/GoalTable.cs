using static Meridel.Fact;
using Goal = Meridel.GoapGoalType;
using Happened = Meridel.GoapEventType;
using Key = Meridel.PropKey;

namespace Meridel;

/// <param name="When">The fact that makes the goal relevant.</param>
/// <param name="Worth">Its relevancy then.</param>
/// <param name="Rest">Seconds for which it is left out after it was dropped; null = it may come again in the same step.</param>
/// <param name="EndsWithFact">It is satisfied as soon as the unit has the wanted fact, not only at the end of its plan.</param>
internal sealed record GoalRow(
    Goal Type, Fact When, Fact Wants, Func<BlackBoard, float> Worth,
    Func<BlackBoard, float>? Rest = null, bool Critical = false, bool EndsWithFact = false);

internal static class GoalTable
{
    private static readonly GoalRow[] Rows =
    [
        new(Goal.Born, Is(Key.InBorn), Not(Key.InBorn), b => b.GoapBornRelevancy),
        new(Goal.Return, Is(Key.Return), Not(Key.Return), b => b.GoapReturnRelevancy, EndsWithFact: true),
        new(Goal.Follow, Is(Key.Follow), Not(Key.Follow), b => b.GoapFollowRelevancy,
            Rest: b => b.GoapFollowDelay, EndsWithFact: true),
        new(Goal.SwitchWeapon, Is(Key.SwitchWeapon), Not(Key.SwitchWeapon), b => b.GoapSwitchWeaponRelevancy,
            Rest: b => b.GoapSwitchWeaponDelay),
        new(Goal.AttackTarget, Is(Key.AttackTarget), Not(Key.AttackTarget), b => b.GoapAttackTargetAutoSkillRelevancy,
            Rest: b => b.GoapAttackTargetDelay),
        new(Goal.LookAtDesiredTarget, Not(Key.LookAtDesiredTarget), Is(Key.LookAtDesiredTarget),
            b => b.GoapLookAtDesiredTargetRelevancy, Rest: b => b.GoapLookAtDesiredTargetDelay),

        new(Goal.ReactToDeath, EventIs(Happened.Died), EventIs(Happened.None), b => b.GoapReactToDeathRelevancy, Critical: true),
        new(Goal.Frz, Is(Key.InFrz), Not(Key.InFrz), b => b.GoapFrzRelevancy,
            Rest: b => b.GoapFrzDelay, Critical: true, EndsWithFact: true),
        new(Goal.PlayAnim, Is(Key.PlayAnim), Not(Key.PlayAnim), b => b.GoapPlayAnimRelevancy, Critical: true),
        new(Goal.Charge, Is(Key.Charge), Not(Key.Charge), b => b.GoapChargeRelevancy, Critical: true),
        new(Goal.ReactToPull, EventIs(Happened.Pull), EventIs(Happened.None), b => b.GoapReactToPullRelevancy, Critical: true),
        new(Goal.ReactToKnockback, EventIs(Happened.Knockback), EventIs(Happened.None), b => b.GoapReactToKnockbackRelevancy,
            Critical: true),
        new(Goal.ReactToInjury, EventIs(Happened.Injury), EventIs(Happened.None), b => b.GoapReactToInjuryRelevancy,
            Critical: true),
        new(Goal.Goto, Not(Key.AtTargetPos), Is(Key.AtTargetPos), b => b.GoapGoToRelevancy,
            Rest: b => b.GoapGoToDelay, Critical: true, EndsWithFact: true),
    ];

    public static GoalRow RowOf(Goal type) => Array.Find(Rows, row => row.Type == type)!;
}
