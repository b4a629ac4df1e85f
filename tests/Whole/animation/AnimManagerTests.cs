/*
 * Checks how clips are played and how their events reach a unit, with units standing in a battle
 * that is moved on step by step. NoteEvents gives the pikeman the animation data in Marks and has
 * each event that reaches an agent noted in _fired; MarksOf then lists those of one unit. It is
 * called before any unit is made, and _fired is cleared where the events of the birth would
 * disturb the count. Numbers of steps rest on a step of 0.033 s.
 */
namespace Whole.Tests;

public sealed class AnimManagerTests : UnitBehaviour
{
    // The events of these tests do nothing, and are told apart by their fire time.
    private const string Marks = """
        { "ExtensionDataList": [
          { "AnimName": "Birth", "EventList": [{ "FireTime": 0 }, { "FireTime": 25 }] },
          { "AnimName": "No such clip", "EventList": [{ "FireType": "FireOnEnter", "FireTime": 99 }] },
          { "AnimName": "Injury" }, { "AnimName": "Death" },
          { "AnimName": "Attack", "Speed": 1.5, "EventList": [
            { "FireType": "FireOnExit", "FireTime": 3 }, { "FireTime": 15 }, { "FireType": "FireOnEnter", "FireTime": 1 }] }] }
        """;

    /// <summary>
    /// In the order of firing, for all units together.
    /// </summary>
    private readonly List<(Agent Unit, float Mark)> _fired = [];

    [Fact]
    public void Units_of_one_model_each_get_their_own_events_at_the_clips_speed()
    {
        NoteEvents();
        var (one, other) = (Stand(0, Pikeman), Stand(0, Pikeman, 3));
        _fired.Clear();

        one.PlayAnim("Attack");
        // Frame 15 is 0.5 s, and at a speed of 1.5 it comes after 0.333 s. The count is 2 because
        // the event on entering has fired before it.
        Assert.Equal(12, StepsUntil(() => _fired.Count == 2, "frame 15")); // 0.333 s are 11 steps, after that of the start
        other.PlayAnim("Attack");
        Run(1);

        Assert.Equal(0.6f, one.AnimManager.GetAnimationLength("Attack"), 0.001f);
        // The event on entering comes first though it is listed last, and the one on leaving comes
        // at the end whatever its fire time says.
        Assert.Equal([1, 15, 3], MarksOf(one));
        Assert.Equal([1, 15, 3], MarksOf(other));
    }

    [Fact]
    public void A_birth_that_is_cut_short_makes_up_for_its_events_once_in_each_life()
    {
        NoteEvents();
        var unit = Battle.Spawn(0, Pikeman, 0, 0);
        Until(() => _fired.Count > 0, "the birth");

        // Frost breaks off the birth just after its first event. Frame 25 would come only after
        // 0.83 s, so its mark within 0.4 s shows that it was made up for.
        unit.WorldState.SetWsProperty(PropKey.InFrz, true);
        Run(0.4f);
        Assert.Equal([0, 25], MarksOf(unit));
        Assert.True(unit.IsBorned);

        unit.OnDeath(DeathType.Default, -1, -1);
        Until(() => unit.Unit is null, "the release");
        // The released agent is used again for the next unit. What was noted about its first birth
        // must not hold back the events of the second.
        Assert.Same(unit, Stand(0, Pikeman));
        Run(0.4f);
        Assert.Equal([0, 25, 0, 25], MarksOf(unit));
    }

    [Fact]
    public void A_clips_own_events_never_reach_the_unit()
    {
        NoteEvents();
        var unit = Stand(0, Pikeman);
        var clip = unit.AnimManager.GetAnimationState("Injury")!.Clip;
        // Both names are also methods of the agent, so a clip event that was sent on by name would
        // arrive there.
        clip.AddEvent(0, "OnAnimationEvent", "text");
        clip.AddEvent(0, "OnDeath", new AnimEventRuntime { AnimEvent = new AnimEvent() });
        _fired.Clear();

        unit.PlayAnim("Injury");
        Run(1);
        // The events were added to the clip itself, so they are taken off again after use.
        clip.ClearEvents();

        Assert.Empty(_fired);
    }

    [Fact]
    public void A_pause_in_the_middle_of_a_blow_costs_no_hit_and_adds_none()
    {
        var unit = Stand(0, Pikeman);
        var foe = Battle.Spawn(1, Palisade, 0, -1.8f);
        Until(() => IsIn<AnimStateAttackTarget>(unit), "the blow");
        Frame(6);

        Battle.Room.ChangeTimeScale(0);
        Run(10);
        Assert.Equal(foe.MaxHP, foe.HP);
        Assert.True(unit.AnimManager.IsPlaying("Attack"));
        Battle.Room.ChangeTimeScale(1);

        // The hit comes 13 to 14 steps after the blow begins. Six had passed before the pause,
        // which leaves 7 to 8.
        Assert.InRange(StepsUntil(() => foe.HP < foe.MaxHP, "the hit"), 7, 8);
        // The next hit would follow 29 steps after this one, about 0.96 s, so within 0.8 s exactly
        // one may count.
        Run(0.8f);
        Assert.Equal(foe.MaxHP - TableTool.GetNpcData(Pikeman)!.AtkValue, foe.HP);
    }

    [Fact]
    public void A_unit_that_is_set_up_during_a_pause_is_born_afterwards()
    {
        var unit = Battle.Spawn(0, Pikeman, 0, 0);
        Battle.Room.ChangeTimeScale(0);
        unit.AnimManager.InitAnimExtension();
        Frame(10);

        Battle.Room.ChangeTimeScale(1);

        Until(() => unit.IsBorned, "the birth", 1.5f);
        // The length is that of the clip at its own speed, so the time scale of 0 during the
        // set-up has left no trace in it.
        Assert.Equal(1, unit.AnimManager.GetAnimationLength("Birth"), 0.001f);
    }

    /// <summary>
    /// The clip lasts 28 steps. Begun anew after 10 it ends at 38, otherwise at 28.
    /// </summary>
    [Theory]
    [InlineData(true, 38)]
    [InlineData(false, 28)] // 0.9 s
    public void A_playing_clip_begins_anew_only_when_it_is_queued(bool enterQueue, int steps)
    {
        var anim = Stand(0, Pikeman).AnimManager;
        anim.CrossFade("Attack", 0, false, true);
        Frame(10);

        anim.CrossFade("Attack", 0, enterQueue, true);
        // A missing clip clears the name that is playing, but the attack runs on to its end.
        anim.CrossFade("No such clip", 0, true, true);

        Assert.Null(anim.AnimationNamePlaying);
        Assert.Equal(steps, 10 + StepsUntil(() => !anim.IsPlaying("Attack"), "the end"));
    }

    [Fact]
    public void AnimPlay_plays_the_clips_of_a_node_at_a_speed()
    {
        var clips = Stand(0, Pikeman).Node.GetBelow<ClipPlayer>()!.Node;
        var play = clips.Add<AnimPlay>();
        // Ends what the unit itself was playing, so that IsPlaying below speaks only of clips
        // started here.
        play.Stop();

        play.CrossFade("No such clip", 0, 1, false);
        Assert.False(play.IsPlaying());
        play.CrossFade("Death", 0, 2, false);
        Frame(5);
        // Five steps of 0.033 s at double speed.
        Assert.Equal(0.33f, play.GetAnimationState("Death")!.Time, 0.001f);
        play.Rewind("Death");
        Assert.Equal(0, play.GetAnimationState("Death")!.Time);

        play.CrossFade("Run", 0, 1, true);
        play.CrossFade("Attack", 0, 1, true);
        play.CrossFade("Attack", 0, 3, true);
        // The last call decides: at speed 1 the attack would take 28 steps.
        Assert.Equal(10, StepsUntil(() => !play.IsPlaying(), "the end")); // 0.3 s
        // The plain length, although it was played at speed 3. AnimManager's GetAnimationLength
        // divides by the speed instead.
        Assert.Equal(0.9f, play.AnimationLength("Attack"), 0.001f);
    }

    private float[] MarksOf(Agent unit) => [.. _fired.Where(fired => fired.Unit == unit).Select(fired => fired.Mark)];

    /// <summary>
    /// Replaces the script hook of the agent's event method with one that notes the fire time and
    /// then calls the original, so events keep their usual effect.
    /// </summary>
    private void NoteEvents()
    {
        Own.Animation("pikeman", Marks);
        LuaManager.SharedEnv["noteEvent"] = ScriptValue.From<Action<Agent, float>>((unit, mark) => _fired.Add((unit, mark)));
        Own.Run("""
            ScriptOverrides.Set('Agent.OnAnimationEvent', function(agent, event)
              G.noteEvent(agent, event.AnimEvent.FireTime)
              ScriptOverrides.Original('Agent.OnAnimationEvent', agent, event)
            end)
            """);
    }
}
