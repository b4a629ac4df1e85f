/*
 * Checks the states that a unit's animation goes through: blows, turns, knockbacks, charges,
 * frost, injuries and deaths. A test either hands the state machine a command through Command or
 * calls the unit's own method, such as SetKnockbackData, and then lets the battle run. Watch gives
 * the values seen over a time in their order, one for each change, and StepsUntil counts steps of
 * 0.033 s. Many expected numbers follow from that step, so a change of its length changes them
 * too.
 */
using Kind = Meridel.AgentActionFactory.ActionType;

namespace Whole.Tests;

public sealed class AnimStateTests : UnitBehaviour
{
    [Fact]
    public void A_blow_lands_at_its_frame_and_the_next_follows_the_clip()
    {
        var unit = Stand(0, Pikeman);
        var foe = Battle.Spawn(1, Palisade, 0, -1.8f);
        Until(() => IsIn<AnimStateAttackTarget>(unit), "the blow");

        Assert.InRange(StepsUntil(() => foe.HP < foe.MaxHP, "the hit"), 13, 14); // frame 12 is 0.4 s
        // A blow takes 34 points. After the first the foe has exactly MaxHP - 34, which is not
        // below the limit, so each round waits for the next hit. Twenty hits at equal distances
        // show that no delay adds up.
        for (var blow = 1; blow < 20; blow++)
            Assert.Equal(29, StepsUntil(() => foe.HP < foe.MaxHP - 34 * blow, "the next")); // 0.891 s are 27 steps; two more to plan
    }

    [Theory]
    [InlineData(3, 10, false)]
    [InlineData(3, 4, true)]
    [InlineData(0.7f, 120, true)] // 0.35 m from his body
    public void A_blow_needs_the_target_ahead_or_very_near(float distance, float degrees, bool strikes)
    {
        var foe = Stand(1, Pikeman, 5, 15);
        var unit = Stand(0, Pikeman);
        // The foe is first set up far away and then put straight ahead of 180 degrees, so that
        // degrees is the whole error of the aim.
        foe.Position = new Vector3(0, 0, -distance);
        unit.Node.Angles = new Vector3(0, 180 + degrees, 0);
        unit.AttackManager.SetAttackData(unit.SkillManager.GetSkill(0), foe);

        // The state reads its target from the attack data, so those are set before the command.
        var command = Command<AgentActionAttackTarget>(unit, Kind.AttackTarget);
        unit.AnimFsm.Update();

        Assert.Equal(strikes, unit.AnimManager.IsPlaying("Attack"));
        Assert.Equal(strikes, command.IsActive());
        // Very near, the unit turns to its target before it strikes. Farther away it keeps its
        // direction, also where the blow is refused.
        Assert.Equal(distance < 1 ? 180 : 180 + degrees, unit.Node.Angles.Y, 0.01f);
    }

    [Fact]
    public void A_turn_eases_and_ends_facing_the_point()
    {
        var unit = Stand(1, Pikeman);
        unit.AttributeBasic.MaxRotationSpeed = 90 / 0.528f; // 16 steps

        // The point lies at 90 degrees; its height of 3 must not tilt the unit.
        Command<AgentActionRotate>(unit, Kind.Rotate, turn => turn.FinalPosition = new Vector3(5, 3, 0));
        Frame(4);
        // The easing is 3t² - 2t³: at step 4 of 16, t = 0.25 gives 0.15625. Blending the two
        // rotations in a straight line by that share gives 13.21 degrees, where an even turn would
        // be at 22.5.
        Assert.Equal(13.21f, unit.Node.Angles.Y, 0.05f); // 0.15625 of the straight line between the two rotations
        Frame(4);
        Assert.Equal(45, unit.Node.Angles.Y, 0.05f);

        Assert.Equal("Rotate Idle", Watch(0.4f, () => StateOf(unit)));
        Assert.True(Mathfx.Approx(unit.Forward, Vector3.UnitX, 0.001f));
    }

    /// <summary>
    /// 0.5 s take 16 steps, as 15 are only 0.495 s. With no time at all one step passes and the
    /// unit stays where it is. From x = 8 the push of 2 would end at 10, so it is cut off at the
    /// edge.
    /// </summary>
    [Theory]
    [InlineData(0, 0.5f, 16, 2)]
    [InlineData(0, 0, 1, 0)]
    [InlineData(8, 0.5f, 16, 8.995f)] // just within the last cell of the meadow
    public void A_knockback_takes_its_time_and_stays_on_the_meadow(float x, float seconds, int steps, float endX)
    {
        var unit = Stand(0, Pikeman, 0, 5.2f);
        unit.Position = unit.Position with { X = x };

        unit.SetKnockbackData("No such clip", seconds, 2, unit.Position - Vector3.UnitX);
        Frame();

        // The clip asked for does not exist, so the injury clip stands in.
        Assert.True(unit.AnimManager.IsPlaying("Injury"));
        // The one step is the Frame above, which began the knockback.
        Assert.Equal(steps, 1 + StepsUntil(() => unit.AnimFsm.CurrentState!.IsFinished(), "the end"));
        AssertAt(endX, 5.2f, unit);
        Frame(2);
        Assert.Equal(GoapEventType.None, unit.WorldState.Event);
    }

    [Fact]
    public void A_second_knockback_begins_anew_and_a_pull_ends_it()
    {
        var unit = Stand(0, Pikeman);
        unit.SetKnockbackData("Injury", 0.33f, 2, unit.Position - Vector3.UnitX);
        Frame(5);
        unit.SetKnockbackData("Injury", 0.33f, 2, unit.Position - Vector3.UnitZ);
        Frame(5);
        // 0.33 s are 10 steps, so after 5 the first push has covered 1 of its 2 m along x. The
        // second starts from there and has covered 1 m along z.
        AssertAt(1, 1, unit);

        unit.SetPullData("Injury", 0.3f, 9, unit.Position with { X = -2 });
        // Comes during the pull and is ignored: no knockback state shows up, and the pull reaches
        // its goal.
        unit.SetKnockbackData("Injury", 0.3f, 2, Vector3.Zero);

        Assert.Equal("Pull Idle", Watch(1, () => StateOf(unit)));
        AssertAt(-2, 1, unit);
    }

    [Fact]
    public void A_charge_runs_all_its_legs_also_one_that_comes_meanwhile()
    {
        var unit = Stand(0, Lancer);
        unit.AddChargeData("Charge", 0.3f, new Vector3(3, 0, 0));
        unit.AddChargeData("Charge", 0.3f, new Vector3(3, 0, 3));
        Frame(5);
        unit.BlackBoard.Destination = new Vector3(0, 0, -20); // the march would cut a charge short that counts as done

        unit.AddChargeData("No such clip", 0.3f, new Vector3(0, 0, 3));

        // Each leg takes 10 steps, and 5 of the 30 have passed. The remaining 25 show the headings
        // of the three legs, and the last 180 is the march that begins after them. The modulo
        // turns a rounded 360 into 0.
        Assert.Equal("90 0 270 180", Watch(25.5f * Clock.StepLength, () => MathF.Round(unit.Node.Angles.Y) % 360));
        AssertAt(0, 3, unit);
    }

    [Fact]
    public void Frost_holds_a_walker_and_leaves_no_command_behind()
    {
        var unit = Stand(0, Pikeman);
        // The list is shared by all units, so it is compared with its earlier length and not with
        // zero.
        var commands = AgentActionFactory.ActionsInAction.Count;
        unit.BlackBoard.Destination = new Vector3(0, 0, -20);
        Run(1);
        // Without a destination the unit goes idle after the thaw instead of walking on.
        unit.BlackBoard.Destination = Vector3.Zero;

        unit.WorldState.SetWsProperty(PropKey.InFrz, true);
        Frame();
        var place = unit.Position;
        // A second frost command is refused while the state is already running.
        Assert.True(Command<AgentActionFrz>(unit, Kind.Frz).IsFailed());
        Assert.Equal("Frz", Watch(1, () => StateOf(unit)));
        Assert.Equal("Frozen", unit.AnimManager.AnimationNamePlaying);
        Assert.Equal(place, unit.Position);

        unit.WorldState.SetWsProperty(PropKey.InFrz, false);
        Frame(4);
        Assert.Equal("Idle", StateOf(unit));
        Assert.Equal(commands, AgentActionFactory.ActionsInAction.Count);
    }

    [Fact]
    public void Who_reacts_to_hits_flinches_from_the_start_at_each()
    {
        var piper = Stand(0, Piper);
        piper.BlackBoard.ReactOnHit = true;
        var steps = (int)MathF.Ceiling(piper.AnimManager.GetAnimationLength("Injury") / Clock.StepLength);
        piper.SetInjuryData();
        Frame(4);

        piper.SetInjuryData();

        // Counted from the second hit: the full clip plus two steps. Had it not begun anew, the
        // four steps already played would be missing.
        Assert.Equal(steps + 2, StepsUntil(() => !IsIn<AnimStateInjury>(piper), "the end"));
    }

    [Theory]
    [InlineData("Cheer", "Cheer Idle")]
    [InlineData("No such clip", "Idle")]
    public void A_clip_is_played_on_request(string clip, string played)
    {
        var captain = Stand(0, Captain);

        captain.PlayAnim(clip);

        Assert.Equal(played, Watch(3, () => captain.AnimManager.AnimationNamePlaying));
        // The request is cleared also where the clip does not exist; otherwise it would stay
        // pending.
        Assert.False(captain.WorldState.Is(PropKey.PlayAnim));
    }

    [Theory]
    [InlineData(Pikeman, DeathType.Default, "Death")]
    [InlineData(Pikeman, DeathType.Burn, "Burn")]
    [InlineData(Pikeman, DeathType.Blow, "DeathExplode0")]
    [InlineData(Pikeman, DeathType.Suicide, "Death")]
    [InlineData(Watchtower, DeathType.Suicide, "Suicide")]
    [InlineData(Sapper, DeathType.Burn, "Suicide")] // his death skill
    [InlineData(Base, DeathType.Suicide, "Death")]
    public void Each_kind_of_death_has_its_clip_and_only_a_base_stays_in_sight(int npcId, DeathType type, string clip)
    {
        var unit = Stand(0, npcId);
        unit.BlackBoard.DamageSourcePosition = Vector3.UnitX;

        unit.OnDeath(type, -1, -1);
        Frame();

        // The blow has two variants, 01 and 02, and either will do: without its last digit each is
        // "DeathExplode0".
        Assert.Equal(clip, unit.AnimManager.AnimationNamePlaying!.TrimEnd('1', '2'));
        // Only a blow turns the body, here towards the source of the damage on the x axis.
        Assert.Equal(type == DeathType.Blow ? 90 : 180, unit.Node.Angles.Y, 0.01f);
        Assert.True(Command<AgentActionDeath>(unit, Kind.Death).IsFailed());
        Assert.Equal("Death", Watch(1.9f, () => StateOf(unit)));
        // The clip is over by now, and every unit but the base has been hidden.
        Assert.Equal(npcId == Base, unit.Enabled);
    }

    [Theory]
    [InlineData("DeathExplode01", "DeathExplode02")]
    [InlineData("DeathExplode02", "DeathExplode01")]
    [InlineData("DeathExplode", "Death")]
    [InlineData("Death", null)]
    public void A_missing_death_clip_has_a_stand_in(string missing, string? played)
    {
        var unit = Stand(0, Pikeman);
        var player = unit.Node.GetBelow<ClipPlayer>()!;
        // Removes by prefix: "DeathExplode" takes both variants, and "Death" takes those as well
        // as the plain clip, so nothing is left to play.
        player.Clips = Array.FindAll(player.Clips, clip => !clip.Name.StartsWith(missing, StringComparison.Ordinal));

        unit.OnDeath(DeathType.Blow, -1, -1);
        Frame();

        Assert.Equal(played, unit.AnimManager.AnimationNamePlaying);
        // With no clip to show the unit is hidden at once, but its release still waits for the
        // usual 2 s.
        Assert.Equal(played is not null, unit.Enabled);
        Assert.Equal(2, unit._delayDeathTime);
    }

    [Fact]
    public void A_long_death_keeps_the_body_and_a_shot_without_its_event_comes_at_the_end()
    {
        Own.Animation("sapper", """{ "ExtensionDataList": [{ "AnimName": "Suicide", "Speed": 0.125 }] }""");
        var sapper = Stand(0, Sapper);
        var foe = Stand(1, Palisade, 0, 12);
        // At a speed of 0.125 the clip takes eight times its length.
        var seconds = sapper.AnimManager.GetAnimationState("Suicide")!.Length * 8;
        // Moved next to the foe only now, 1.5 m away, so that the blast can reach it.
        sapper.Position = new Vector3(0, 0, 10.5f);

        sapper.OnDeath(DeathType.Default, -1, -1);
        Run(seconds - 0.1f);
        Assert.Equal(foe.MaxHP, foe.HP);
        Assert.NotNull(sapper.Unit);

        Until(() => foe.HP < foe.MaxHP, "the blast", 0.5f);
        Until(() => sapper.Unit is null, "the body's release", 5);
    }

    [Fact]
    public void A_command_of_the_wrong_kind_fails_and_one_without_a_state_is_left_alone()
    {
        var unit = Stand(0, Pikeman);
        var failed = Command<AgentActionInjury>(unit, Kind.Injury, injury => injury.SetFailed());
        // There is no state for this command or the move below, so the machine neither changes its
        // state nor ends them.
        var idle = Command<AgentActionIdle>(unit, Kind.Idle);
        Command<AgentActionMove>(unit, Kind.Move);
        Assert.Equal("Idle", StateOf(unit));
        Assert.True(idle.IsActive());

        Command<AgentActionInjury>(unit, Kind.Injury);
        // Hands the running injury state a command of another kind, which it must fail with an
        // error and not play.
        unit.AnimFsm.CurrentState!.Initialize(idle);
        unit.AnimFsm.Update();

        ExpectError("AnimStateInjury initialize failed, invalid action.");
        Assert.True(idle.IsFailed() && failed.IsFailed());
        Assert.Equal("Idle", StateOf(unit));
    }

    [Theory]
    [InlineData(Kind.Goto, "AnimStateGoto")]
    [InlineData(Kind.Pull, "AnimStatePull")]
    public void A_skill_object_cannot_be_moved(Kind kind, string state)
    {
        var caster = Battle.Spawn(0, 1, 0, 0, record => record.IsPrepareObj = false);
        // The script hook makes the unit look as if it had no agent for the grid.
        Own.Run("ScriptOverrides.Set('Agent.get_NavGridAgent', function() return nil end)");

        var command = Command<AgentAction>(caster, kind);
        caster.AnimFsm.Update();

        ExpectError($"{state} initialize failed, NavGridAgent is null.");
        // Although an error is logged, the command ends as a success and not as failed.
        Assert.True(command.IsSuccess());
    }

    [Fact]
    public void The_end_of_the_battle_stops_walkers_and_fighters()
    {
        var walker = Battle.Spawn(0, Pikeman, -7, 20);
        Stand(1, Palisade, 0, -1.8f);
        var fighter = Stand(0, Pikeman);
        Until(() => IsIn<AnimStateAttackTarget>(fighter) && IsIn<AnimStateGoTo>(walker), "both at work");

        Battle.Room.EndCombat();
        Until(() => Battle.Room.IsEnd, "the end");
        Frame(2);

        // Both names are joined, so a change in either unit during this second would add another
        // entry.
        Assert.Equal("IdleIdle", Watch(1, () => StateOf(walker) + StateOf(fighter)));
        // A walker that has stopped counts as an obstacle on the grid again.
        Assert.True(walker.NavGridAgent!.IsObstacleEnable());
    }
}
