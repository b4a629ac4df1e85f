/*
 * Puts single units on an otherwise empty stage and checks which goal each one's planner takes up,
 * which steps it plans and how the unit then moves. A test sets facts, targets or relevancies by
 * hand and lets frames pass, because the planner answers in the course of a frame and not at the
 * assignment. The active goal is then read through the goals that the base class notes. Other
 * tests change the planner's own set of goals and actions, or replace script functions, to reach
 * plans that fail, repeat or must not start.
 */
namespace Whole.Tests;

public sealed class PlanningTests : UnitBehaviour
{
    /// <summary>
    /// Player 0's unit looks along -z, so a foe at z = 6 is behind it and the plan begins with a
    /// turn, while one at -6 needs only the walk. At 1.8 m the Pikeman already reaches its foe and
    /// the walk falls away. The Watchtower's plan has no walk even at 12 m.
    /// </summary>
    [Theory]
    [InlineData(Pikeman, 6, "LookAtAttackTarget GoToAttackRange AttackTarget")]
    [InlineData(Pikeman, -6, "GoToAttackRange AttackTarget")]
    [InlineData(Pikeman, 1.8f, "LookAtAttackTarget AttackTarget")]
    [InlineData(Pikeman, -1.8f, "AttackTarget")]
    [InlineData(Watchtower, 12, "LookAtAttackTarget AttackTarget")]
    public void An_attack_is_planned_with_the_steps_that_it_needs(int npcId, float foeZ, string plan)
    {
        var unit = Stand(0, npcId);
        unit.AttributeBasic.SearchRange = 0;

        unit.TargetManager.DesiredTarget = Stand(1, Palisade, 0, foeZ);
        // One frame makes the attack the active goal, which PlanOf needs. More frames would carry
        // out the plan and change the facts from which PlanOf builds it again.
        Frame();

        Assert.Equal(plan, PlanOf(unit));
    }

    [Fact]
    public void A_soldier_is_born_marches_turns_to_a_foe_strikes_and_marches_on()
    {
        var foe = Stand(1, Palisade, 5, 0);
        // Spawned directly, since Stand would wait until the birth is over and take away the
        // destination, and with it the march.
        var unit = Battle.Spawn(0, Pikeman, 0, 10);
        Until(() => IsIn<AnimStateBorn>(unit), "the birth");

        // Only the beginning is compared, so the goals that may follow the first strikes within
        // the 8 s are left open.
        Assert.StartsWith("Born Goto AttackTarget", Watch(8, () => GoalOf(unit)));
        Assert.True(foe.HP < foe.MaxHP);

        foe.OnDeath(DeathType.Default, -1, -1);
        Until(() => GoalOf(unit) == GoapGoalType.Goto, "the march", 2);
        Until(() => unit.Position.Z < -10, "the way", 8);
    }

    [Theory]
    [InlineData(10, GoapGoalType.Goto)]
    [InlineData(11, GoapGoalType.Return)]
    public void Only_a_goal_that_is_worth_more_ends_a_running_one(float worth, GoapGoalType expected)
    {
        // Goto is worth 10 at most. A Return worth 10 only draws level and the march goes on; one
        // worth 11 ends it.
        var unit = WithReturn(Stand(0, Pikeman));
        unit.BlackBoard.GoapReturnRelevancy = worth;
        unit.BlackBoard.Destination = new Vector3(0, 0, -10);
        // The march has to be running before Return is asked for, or the two would be compared as
        // newcomers.
        Run(1);

        unit.WorldState.SetWsProperty(PropKey.Return, true);
        Frame();

        Assert.Equal(expected, GoalOf(unit));
    }

    [Fact]
    public void A_goal_and_an_action_that_come_later_are_used()
    {
        var unit = WithReturn(Stand(0, Pikeman, 2, 3));
        // Moved 6 m from where it was put, so that Return has a way to go. It must end within 1 m
        // of (2, 3).
        unit.Position = new Vector3(2, 0, -3);

        unit.WorldState.SetWsProperty(PropKey.Return, true);

        Assert.Equal("Return", Watch(5, () => GoalOf(unit)));
        AssertAt(2, 3, unit, within: 1);
        // The fact has to be gone after the return, or the goal would be wanted again on the spot.
        Assert.False(unit.WorldState.Is(PropKey.Return));
    }

    [Fact]
    public void A_critical_goal_ends_a_step_that_may_not_be_interrupted_unless_it_is_switched_off()
    {
        var unit = Stand(0, Captain);
        unit.PlayAnim("Cheer");
        Frame();
        // The fact InFrz stays set from here to the end of the test, so the switch alone accounts
        // for the change from PlayAnim to Frz.
        unit.GoapManager.SetGoalEnabled(GoapGoalType.Frz, false);

        unit.WorldState.SetWsProperty(PropKey.InFrz, true);
        Frame();
        Assert.Equal(GoapGoalType.PlayAnim, GoalOf(unit));

        unit.GoapManager.SetGoalEnabled(GoapGoalType.Frz, true);
        Frame();
        Assert.Equal(GoapGoalType.Frz, GoalOf(unit));
    }

    [Theory]
    [InlineData(250, GoapGoalType.Charge)] // registered before the other
    [InlineData(249, GoapGoalType.PlayAnim)]
    public void Of_two_equal_goals_the_earlier_wins(float chargeWorth, GoapGoalType expected)
    {
        var unit = Stand(0, Captain);
        unit.BlackBoard.GoapChargeRelevancy = chargeWorth;

        // Both wishes are made before the same frame, so that neither goal is running when they
        // are compared. PlayAnim is asked for first, which shows that the order of asking does not
        // decide a draw: at 250 Charge wins, at 249 it is worth less.
        unit.PlayAnim("Cheer");
        unit.AddChargeData("Run", 0.5f, 2);
        Frame();

        Assert.Equal(expected, GoalOf(unit));
    }

    [Fact]
    public void A_unit_without_a_skill_turns_to_its_target_and_then_lets_half_a_second_pass()
    {
        var unit = Stand(0, Pikeman);
        var foe = Stand(1, Palisade, 6, 12);
        unit.AttributeBasic.SearchRange = 0;
        // With no skill there is nothing to strike with, and the goal that is left for a target is
        // to look at it.
        unit.SkillManager.RemoveSkill(0);

        unit.TargetManager.DesiredTarget = foe;
        Frame();
        Assert.Equal(GoapGoalType.LookAtDesiredTarget, GoalOf(unit));
        Until(() => GoalOf(unit) is null, "the turn", 1);
        // The foe changes sides only after the first turn has ended, so the unit has a reason to
        // turn again once the pause is over.
        foe.Position = new Vector3(-6, 0, 12);

        // A step lasts 0.033 s: 15 steps make 0.495 s, which is still too short, and the 16th
        // passes half a second.
        Assert.Equal(16, StepsUntil(() => GoalOf(unit) is not null, "the next turn")); // 0.528 s
        Run(0.5f);
        // The foe is 6 m to the side and 12 m ahead; the arctangent of 6/12 is 26.6 degrees, and
        // 360 - 26.6 = 333.4.
        Assert.InRange(unit.Node.Angles.Y, 333, 334); // 26.6 degrees to the left of +z
    }

    [Fact]
    public void A_goal_without_a_plan_is_reported_once_and_tried_until_there_is_one()
    {
        var unit = Stand(0, Pikeman);
        // The goal is added without any action that serves it, so each attempt to plan must fail.
        unit.GoapManager.AddGoal(GoapGoalType.SwitchWeapon);

        unit.WorldState.SetWsProperty(PropKey.SwitchWeapon, true);
        Run(1);
        ExpectError($"[BuildPlan] invalid a* node, {unit.Name}GoapGoalSwitchWeapon");
        Assert.Null(GoalOf(unit));

        // PlayAnim is turned into the missing action: its effect now sets SwitchWeapon to false,
        // which is what the goal wants, and no longer touches its own fact.
        unit.GoapManager.GetAction(GoapActionType.PlayAnim)!.WorldEffects.SetWsProperty(PropKey.SwitchWeapon, false);
        unit.GoapManager.GetAction(GoapActionType.PlayAnim)!.WorldEffects.ResetWsProperty(PropKey.PlayAnim);
        unit.GoapManager.AddAction(GoapActionType.Return); // a new action has the table of effects made again
        // The fact was set only once, long before, so the goal is taken up now because the planner
        // kept trying.
        Frame();
        Assert.Equal(GoapGoalType.SwitchWeapon, GoalOf(unit));
    }

    [Fact]
    public void A_goal_that_holds_already_gets_no_plan()
    {
        var unit = Stand(0, Pikeman);

        // The unit has nowhere to go, so what Goto wants is true from the start. CreatePlan is
        // called directly, past the choice of goals.
        unit.GoapManager.CreatePlan(GoapGoalFactory.Create(GoapGoalType.Goto, unit)!);

        ExpectError("GoapGoalGoTo");
        Assert.Null(GoalOf(unit));
    }

    [Fact]
    public void An_action_that_gives_the_wrong_value_makes_no_plan()
    {
        var unit = Stand(0, Captain);
        // The action still touches the fact that the goal asks about, but leaves it true. Matching
        // the fact without its value must not be enough for a plan.
        unit.GoapManager.GetAction(GoapActionType.PlayAnim)!.WorldEffects.SetWsProperty(PropKey.PlayAnim, true);

        unit.PlayAnim("Cheer");
        Frame();

        ExpectError("GoapGoalPlayAnim");
    }

    [Fact]
    public void A_goal_that_asks_for_it_gets_a_new_plan_and_stays_current()
    {
        var unit = Stand(0, Pikeman);
        Stand(1, Palisade, 0, -7);
        Until(() => GoalOf(unit) == GoapGoalType.AttackTarget, "the attack");
        // Replaced only once the attack is running, because taking up that goal needs the real
        // function. From now on a goal that is started afresh gives an error, so a new plan has to
        // come from the replanning of the current one.
        Own.Run("ScriptOverrides.Set('GoapManager.CreatePlan', function() error('a goal was taken up anew') end)");

        Own.Run("ScriptOverrides.Set('GoapGoal.ReplanRequired', function() return true end)");
        // The foe stands straight ahead, so the unit would not turn by itself. With this fact
        // false the new plan has to begin with a turn, and the state Rotate gives it away.
        unit.WorldState.SetWsProperty(PropKey.LookAtAttackTarget, false);
        Frame();

        Assert.Equal(("Rotate", GoapGoalType.AttackTarget), (StateOf(unit), GoalOf(unit)));
    }

    [Fact]
    public void A_unit_that_one_blow_throws_and_kills_waits_quietly_for_its_death()
    {
        var unit = Stand(0, Pikeman);
        // The throw and the loss of all HP are both in place before the next frame. The unit must
        // then stay at its spot until OnDeath is called.
        unit.SetKnockbackData("Injury", 0.3f, 2, Vector3.UnitZ);
        unit.HP = 0;

        Run(1);
        AssertAt(0, 0, unit);
        unit.OnDeath(DeathType.Default, -1, -1);
        Frame();

        Assert.True(IsIn<AnimStateDeath>(unit));
    }

    [Fact]
    public void What_is_unknown_or_there_already_is_not_added()
    {
        var planner = Stand(0, Pikeman).GoapManager;
        var first = planner.GetAction(GoapActionType.GoTo);

        planner.AddGoal((GoapGoalType)14);
        // The enum has this name, but no action is made for it, so it is reported like the number
        // -1 below; hence two errors of the same text.
        planner.AddAction(GoapActionType.SwitchWeapon);
        planner.AddAction((GoapActionType)(-1));
        planner.AddAction(GoapActionType.GoTo);
        // A second Initialize must not replace what is there: the GoTo action has to be the same
        // object as before.
        planner.Initialize();

        ExpectError("Unknown GoapGoal");
        ExpectError("Unknown GoapAction");
        ExpectError("Unknown GoapAction");
        ExpectError("Action GoTo not added");
        Assert.Same(first, planner.GetAction(GoapActionType.GoTo));
    }

    [Theory]
    [InlineData("CAIBuilding", "Frz PlayAnim AttackTarget")]
    [InlineData("CAIArmory", "Frz PlayAnim")]
    [InlineData("CAIControlTower", "PlayAnim")]
    public void What_does_not_walk_has_a_smaller_set(string kind, string obeyed)
    {
        // Has to be set before the tower is spawned, whose set of goals and actions depends on the
        // answer.
        Own.Run($"ScriptOverrides.Set('AgentBuilding.GetAIType', function() return TsAIType.{kind} end)");
        var tower = Stand(0, Watchtower);
        tower.AttributeBasic.SearchRange = 0;
        tower.TargetManager.DesiredTarget = Stand(1, Palisade, 0, -5);

        tower.WorldState.SetWsProperty(PropKey.InFrz, true);
        tower.PlayAnim("Injury");
        var frames = 0;

        Assert.Equal(obeyed, Watch(2, () =>
        {
            // The wish for Frz is dropped at the third look, which lets the next goal in worth
            // come through. All three wishes are there at once, so a goal missing from the list is
            // one that this kind does not have.
            tower.WorldState.SetWsProperty(PropKey.InFrz, ++frames < 3);
            return GoalOf(tower);
        }));
    }

    [Fact]
    public void Planning_leaves_no_garbage()
    {
        var unit = Stand(0, Pikeman);
        unit.AttributeBasic.SearchRange = 0;
        unit.TargetManager.DesiredTarget = Stand(1, Palisade, 0, 6);
        var (planner, facing) = (unit.GoapManager, unit.Rotation);

        long Plan(int times)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < times; i++)
            {
                // The foe is behind the unit and the update may begin to turn it. Facing the old
                // way again gives each round the same work.
                unit.Rotation = facing;
                planner.FindNewGoal();
                unit.AgentActionManager.Update();
            }

            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        // The first rounds may allocate, for instance while collections grow to their size. Only
        // the 200 after them are measured.
        Plan(20);
        Assert.Equal(0, Plan(200));
        // Shows that the rounds had a full plan of three steps to make, and did not stay at zero
        // for want of work.
        Assert.Equal("LookAtAttackTarget GoToAttackRange AttackTarget", PlanOf(unit));
    }

    [Fact]
    public void Scripts_reach_the_planner_and_the_states()
    {
        var unit = Stand(0, Pikeman);
        unit.BlackBoard.Destination = new Vector3(0, 0, -10);
        Frame(3);

        // In a raw string with one dollar sign a brace opens a hole, so the braces of the Lua
        // table are put in as characters.
        var seen = Lua($"""
            local agent = Room.Current:GetUnit(0, {unit.UnitId}).Agent
            local facts = agent.WorldState
            facts:SetWsProperty(PropKey.EventType, GoapEventType.InPull)
            facts:SetWsProperty(PropKey.Idling, 2.5)
            facts:SetWsProperty(PropKey.InBlock, agent)
            local goal = GoapGoalFactory.Create(GoapGoalType.Goto, agent)
            local plan = agent.GoapManager:BuildPlan(goal)
            return table.concat({'{'}
              facts:GetWsProperty(PropKey.EventType).PropertyValue, facts:GetWsProperty(PropKey.Idling):GetFloat(),
              tostring(facts:GetWsProperty(PropKey.InBlock):GetAgent() == agent), goal:GetMaxRelevancy(),
              plan.ActionList.Count, plan.CurrentAction.Cost, agent.AnimFsm.CurrentState:MaxSpeed(),
              agent.AnimManager.AnimationNamePlaying, tostring(ValueOrder(AgentOrder.EOrderType.Goto))
            {'}'}, ' ')
            """);

        Assert.Equal("InPull 2.5 true 10 1 5 2 Run Goto", seen.ToString());
    }

    [Theory]
    [InlineData("ValueAgent(nil)", "")]
    [InlineData("ValueBool(true)", "True")]
    [InlineData("ValueEvent(GoapEventType.InPull)", "InPull")]
    [InlineData("ValueFloat(2.5)", "2.5")]
    [InlineData("ValueInt(7)", "7")]
    [InlineData("ValueVector(Vector3(1, 2.5, 3))", "<1, 2.5, 3>")]
    public void Scripts_put_a_fact_into_a_box(string box, string text) => Assert.Equal(text, Lua($"return tostring({box})").ToString());

    /// <summary>What the planner makes of the active goal and the unit's facts.</summary>
    private string PlanOf(Agent unit) =>
        string.Join(' ', unit.GoapManager.BuildPlan(ActiveGoal(unit))!.ActionList.Select(action => action.Type));

    /// <summary>
    /// Goal and action are added together, since the goal alone would find no plan. The same unit
    /// comes back, so the call can wrap Stand.
    /// </summary>
    private static Agent WithReturn(Agent unit)
    {
        unit.GoapManager.AddGoal(GoapGoalType.Return);
        unit.GoapManager.AddAction(GoapActionType.Return);
        return unit;
    }
}
