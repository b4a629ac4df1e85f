/*
 * Checks how a unit's planner turns orders, targets and world state into goals, and goals into
 * animation states. A test stands units on the field, gives one impulse, and lets time pass. Watch
 * gives the values seen in that time, with repeats left out, so that a whole course reads as "GoTo
 * Idle". StepsUntil counts steps where the exact moment matters. Changes to scripts, clips or
 * table rows are made before Stand, so that the unit meets them from its birth.
 */
namespace Whole.Tests;

public sealed class ActionTests : UnitBehaviour
{
    private const int ManualSlot = 8;

    [Fact]
    public void A_march_ends_at_the_destination_which_is_then_forgotten()
    {
        var unit = Stand(0, Pikeman, 0, 6);

        unit.BlackBoard.Destination = new Vector3(0, 0, -6);

        Assert.Equal("GoTo Idle", Watch(8, () => StateOf(unit)));
        AssertAt(0, -6, unit, within: 1);
        // Forgotten means set back to zero.
        Assert.Equal(Vector3.Zero, unit.BlackBoard.Destination);
    }

    [Fact]
    public void A_new_order_turns_a_walking_unit_round()
    {
        var unit = Stand(0, Pikeman);
        Order(unit, new Vector3(0, 0, -10));
        Run(1);

        Order(unit, new Vector3(0, 0, 4));

        // The watch begins after the second order, so a halt between the two marches would show as
        // an Idle before the GoTo.
        Assert.Equal("GoTo Idle", Watch(6, () => StateOf(unit)));
        AssertAt(0, 4, unit, within: 1);
    }

    [Fact]
    public void A_hound_catches_a_foe_who_walks_away()
    {
        var foe = Stand(1, Pikeman, 0, -3);
        // Without a search range the foe doesn't turn on the hound, and keeps walking as ordered.
        foe.AttributeBasic.SearchRange = 0;
        var hound = Stand(0, Hound, -8, 10);
        hound.Position = new Vector3(0, 0, 3);

        Order(foe, new Vector3(7, 0, -22));
        Until(() => IsIn<AnimStateAttackTarget>(hound), "the bite", 6);

        Assert.InRange(Mathfx.Distance(hound.Position, foe.Position), 0.7f, 1.4f + 0.35f + 0.1f);
    }

    [Fact]
    public void Nobody_sets_out_for_a_target_that_has_died()
    {
        var unit = Stand(0, Pikeman);
        // The unit can't find a target by itself, so the dead foe named below is the only one it
        // could set out for.
        unit.AttributeBasic.SearchRange = 0;
        var foe = Stand(1, Palisade, 0, -6);
        foe.OnDeath(DeathType.Default, -1, -1);

        unit.TargetManager.DesiredTarget = foe;

        Assert.Equal("Idle", Watch(0.5f, () => StateOf(unit)));
    }

    [Fact]
    public void A_hireling_keeps_up_at_its_masters_pace_with_few_searches()
    {
        var master = Stand(0, Pikeman, 0, 12);
        var hound = Stand(0, Hound, 0, 21);
        hound.GoapManager.AddGoal(GoapGoalType.Follow);
        hound.GoapManager.AddAction(GoapActionType.Follow);
        hound.WorldState.SetWsProperty(PropKey.AttackTarget, false);
        hound.WorldState.SetWsProperty(PropKey.Follow, true);
        // The Follow property is set already, but without a master no goal becomes active.
        Assert.Equal("", Watch(0.2f, () => GoalOf(hound)));

        hound.Master = master;
        Hireling.RestHirelingPos(hound, false);
        Hireling.DealFollowType(hound);
        Order(master, new Vector3(0, 0, -20));
        // Each stretch in which the idle timer stands at 0 counts as one command. Three seconds at
        // 0.33 s apart make 9.09, hence 9 or 10.
        var commands = Watch(3, () => hound.BlackBoard.IdleTimer == 0).Split(' ').Count(isNew => isNew == "True");

        Assert.InRange(commands, 9, 10); // every 0.33 s
        Assert.Equal(2.4f, hound.BlackBoard.Speed, 0.001f);
        // An order to the place where the master stands stops it, and the hound then slows down by
        // stages instead of halting at once.
        Order(master, master.Position);
        Assert.Equal("2.4 2 1.2 0", Watch(6, () => MathF.Round(hound.BlackBoard.Speed, 2)));
        Assert.False(hound.WorldState.Is(PropKey.Follow));
    }

    [Fact]
    public void With_the_players_machine_an_order_moves_the_unit_in_a_direction_until_it_is_stopped()
    {
        Own.Run("ScriptOverrides.Set('AnimFsmFactory.Create', function(agent) return AnimFsmPlayer(agent) end)");
        var unit = Stand(0, Pikeman);
        unit.GoapManager.AddAction(GoapActionType.Move);
        unit.GoapManager.GetAction(GoapActionType.Move)!.Cost = 4;

        // The vector is a direction here and not a place. As a place it would end the walk at x =
        // 1, but 30 frames of 0.033 s at 2 a second lead to 1.98.
        unit.AgentOrderManager.CreateOrderGoto(Vector3.UnitX);
        Frame(30);
        Assert.Equal("Move", StateOf(unit));
        unit.AgentOrderManager.CreateOrderStop();
        Frame(5);

        Assert.Equal("Idle", StateOf(unit));
        AssertAt(1.98f, 0, unit);
        Assert.Equal(90, unit.Node.Angles.Y, 0.01f);
    }

    [Fact]
    public void The_skill_that_the_player_asks_for_ends_the_running_blow()
    {
        var foe = Stand(1, Palisade, 0, -1.8f);
        var unit = Stand(0, Pikeman);
        unit.SkillManager.AddSkillByIndex(ManualSlot, Captain, 1);
        Until(() => IsIn<AnimStateAttackTarget>(unit), "a blow");
        // The asked-for skill wins by relevancy, 120 against the 50 of the running blow, and must
        // do so within a single frame.
        Assert.Equal(50, ActiveGoal(unit)!.GoalRelevancy);

        unit.SetAttackData(ManualSlot, foe);
        Frame();

        Assert.Equal(120, ActiveGoal(unit)!.GoalRelevancy);
        Assert.Equal(Captain, unit.AttackManager.Skill!.SkillId);
    }

    [Fact]
    public void A_serial_skill_follows_at_nine_tenths_of_the_blow()
    {
        // Skill 0 is made its own successor, so the same blow follows itself.
        Own.Run("ScriptOverrides.Set('SkillManager.GetSerialSkill', function(skills) return skills:GetSkill(0) end)");
        var foe = Stand(1, Palisade, 0, -1.8f);
        var unit = Stand(0, Pikeman);
        // One blow takes no more than 34, so a greater loss shows that the second has landed.
        Until(() => foe.HP < foe.MaxHP, "the first blow");

        // 0.81 s of the clip are 25 steps, and the planner sees it in the next.
        Assert.Equal(26, StepsUntil(() => foe.HP < foe.MaxHP - 34, "the second blow"));
        Assert.Equal("AttackTarget", Watch(2, () => StateOf(unit)));
    }

    [Fact]
    public void Between_its_break_points_a_blow_is_not_given_up_for_a_better_goal()
    {
        Own.Animation("pikeman", """
            { "ExtensionDataList": [{ "AnimName": "Attack", "EventList": [
              { "FireTime": 3, "EventType": "EnterBreakPoint" }, { "FireTime": 18, "EventType": "LeaveBreakPoint" }] }] }
            """);
        Stand(1, Palisade, 0, -1.8f);
        var unit = Stand(0, Pikeman);
        unit.GoapManager.AddGoal(GoapGoalType.Return);
        unit.GoapManager.AddAction(GoapActionType.Return);
        Until(() => !unit.AttackManager.Interruptible, "the break point");

        // The better goal is offered only once the blow can't be interrupted. With steps of 0.033
        // s, 0.132 s is the 4th and 0.627 s the 19th, so the goal has to wait 15 steps.
        unit.WorldState.SetWsProperty(PropKey.Return, true);

        Assert.Equal(15, StepsUntil(() => GoalOf(unit) == GoapGoalType.Return, "the return")); // from 0.132 s to 0.627 s
    }

    [Fact]
    public void A_birth_whose_clip_has_no_shoot_event_still_fires_and_ends()
    {
        // The clip has no event list, so nothing in it says when to shoot. The birth must still
        // send its call exactly once.
        Own.Animation("goose_girl", """{ "ExtensionDataList": [{ "AnimName": "Birth" }] }""");

        var girl = Stand(0, GooseGirl);
        Frame(2);

        Assert.False(girl.Invulnerable);
        Assert.Single(Battle.Sent, sent => sent.Id == MsgClientToRoom.IdCallUnit);
    }

    [Fact]
    public void A_birth_whose_shot_cannot_be_built_ends()
    {
        // The row is a copy of itself with only the bullet's name changed to one that doesn't
        // exist.
        Own.Row("subskill", 1106, like: 1106, ("BulletName1", "nothing"));

        var girl = Stand(0, GooseGirl);

        ExpectError("nothing");
        // A birth that stopped at the error would leave her invulnerable.
        Assert.False(girl.Invulnerable);
    }

    [Fact]
    public void A_command_that_went_to_another_unit_is_over_for_the_first()
    {
        var command = AgentActionFactory.Create(AgentActionFactory.ActionType.Born)!;
        var handle = new CommandHandle(command);

        // Commands are used again after their return. SetActive stands for the next unit taking
        // this one, and the old handle's Succeed must not end it for that unit.
        AgentActionFactory.Return(command);
        command.SetActive();
        handle.Succeed();

        Assert.True(handle.IsOver);
        Assert.True(command.IsActive());
    }

    /// <summary>
    /// Sends the unit to a place, unlike CreateOrderGoto above, which is given a direction.
    /// </summary>
    private static void Order(Agent unit, Vector3 to)
    {
        var order = AgentOrderFactory.Create(AgentOrder.EOrderType.Goto);
        order.Position = to;
        unit.AgentOrderManager.OrderAdd(order);
    }
}
