/*
 * Follows units through birth, fighting, death and reuse, in battles that run on the helpers of
 * UnitsOnMeadow. The usual path is to stand a unit up with Standing or Battle.Spawn, change
 * something on it, end it with Bury and ask for the same kind again. Assert.Same then shows that
 * the pool handed back the same object, so whatever the first life left behind would show in the
 * second. Own changes data rows, scripts and clips, and has to do so before the spawn that should
 * read them. Waits are in game seconds, and many asserts depend on two waits that lie on either
 * side of a limit.
 */
namespace Whole.Tests;

public sealed class UnitLifeTests : UnitsOnMeadow
{
    /// <summary>
    /// MissBirthEffect finds the missing effect by position, as first clip, first event and first
    /// effect, so Birth has to stay at the head of the list.
    /// </summary>
    private const string BirthWithMissingEffect = """
        { "ExtensionDataList": [
          { "AnimName": "Birth", "EventList": [
            { "FireTime": 900, "EventType": "PlayEffect", "EffectDataList": [{ "EffectPrefabName": "No_Such_Puff" }] } ] },
          { "AnimName": "Attack", "EventList": [{ "FireTime": 12, "EventType": "BulletShootPoint" }] } ] }
        """;

    [Fact]
    public void Timers_end_with_the_life()
    {
        // The count begins at nil, hence the "or 0"; it grows with each call of OnTimer, whichever
        // life the timer came from.
        Own.Script("Game.RoomUnit.probe", "function OnTimer() G.ticks = (G.ticks or 0) + 1 end");
        Own.Row("npcdata", 9001, like: Pikeman, ("ScriptFile", "probe"));
        var unit = Standing(0, 9001, 0, 4);
        unit.TimerManager.AddTimer(7, 0.1f);
        Bury(unit);

        // Without the same object coming back, the count below would prove nothing about timers
        // that survive.
        Assert.Same(unit, Standing(0, 9001, 0, 4));
        // Ticks from the first life are legitimate and are wiped here. A timer of 0.1 s that lived
        // on would fire several times in the next second.
        Lua("G.ticks = 0");
        Run(1);
        Assert.Equal(0, Lua("return G.ticks").Read<double>());
    }

    [Fact]
    public void A_soldier_is_born_marches_strikes_dies_and_comes_back_for_the_other_side()
    {
        var castle = Standing(1, Base, 0, -8);
        var soldier = Battle.Spawn(0, Pikeman, 0, 4);
        // Spawn returns before the birth is over, so the soldier exists but is not yet shown.
        Assert.False(soldier.IsVisible);

        UntilBorn(soldier);
        AssertAt(0, 4, soldier.Position, within: 0.1f);
        Until(() => castle.HP < 4000, "the first blow", 10);
        // The wait ends at the first loss of health, so exactly one blow of 34 is counted.
        Assert.Equal(4000 - 34, castle.HP);

        var id = soldier.UnitId;
        Hit(soldier, 300);
        // The two waits bracket how long a body stays: after 1.9 s it is still registered, after
        // 2.6 s in all it is gone.
        Run(1.9f);
        Assert.Same(soldier, DeathAgentMng.GetDeathAgent(0, id));
        Run(0.7f);
        Assert.Null(DeathAgentMng.GetDeathAgent(0, id));

        // Player 1 gets the object that served player 0, so everything that depends on the side
        // has to be set again: tag, layer and the list of own agents. The lookup by node id must
        // work for either side.
        Assert.Same(soldier, Battle.Spawn(1, Pikeman, 3, 0));
        Assert.Equal(("Monster", Layers.Number("Monster")), (soldier.Node.Tag, soldier.Node.Layer));
        Assert.DoesNotContain(soldier, AgentManager.Instance.GetSelfAgentList().Values);
        Assert.Same(soldier, AgentManager.Instance.FindAgentByID(soldier.Node.Id));
    }

    /// <summary>
    /// The names are keys for the switch in Befall. "plain" has no case there and only gets the
    /// five frames, and a misspelt name would quietly do the same.
    /// </summary>
    [Theory]
    [InlineData("plain")]
    [InlineData("frozen")]
    [InlineData("frozen with a charge waiting")]
    [InlineData("charging")]
    [InlineData("thrown back")]
    [InlineData("varnished and hurried")]
    [InlineData("hating")]
    [InlineData("master")]
    [InlineData("hireling")]
    [InlineData("invulnerable, with a timer and a clip waiting")]
    [InlineData("striking")]
    [InlineData("told not to attack")]
    public void However_a_unit_died_its_next_life_is_like_a_first(string how)
    {
        // Health and attack are fixed here because the asserts below count on 300 and 34.
        Own.Row("npcdata", Pikeman, like: Pikeman, ("HPmax", 300), ("AtkValue", 34));
        var foe = Standing(1, Ram, 0, -6);
        var friend = Standing(0, Archer, 6, 6);
        var unit = Standing(0, Pikeman, 0, 3);
        Befall(unit, how, friend, foe);
        Bury(unit);
        // The first life may already have hurt the foe, as in "striking". Without full health the
        // wait for the first blow would end at once.
        foe.HP = foe.MaxHP;

        Assert.Same(unit, Battle.Spawn(0, Pikeman, 0, 0));
        UntilBorn(unit);

        // Charges and the throw move the first life away, so the unit has to stand at its new
        // birthplace and not where it died.
        AssertAt(0, 0, unit.Position, within: 0.1f);
        Assert.Equal((300f, 300f, 2f), (unit.HP, unit.MaxHP, unit.AttributeBasic.MaxRunSpeed));
        Assert.False(unit.IsHaveStatus(StatusType.BadStatusFrz) || unit.IsHaveState(Varnish) || unit.AttributeBasic.Invulnerable);
        Assert.True(unit.IsHateEmpty());
        Assert.True(unit.Master is null && friend.Master is null);
        Assert.True(unit.HirelingList.Count == 0 && friend.HirelingList.Count == 0);
        // "(Instance)" marks a material of the mesh's own, and the name before it shows that it
        // was made from the plain one again and not from what ChangeSelectShader left.
        Assert.All(unit.ChildrenRenderers, mesh => Assert.True(mesh.IsRunning && mesh.Own!.Name == "toy (Instance)", mesh.Own!.Name));
        Assert.Same(unit, unit.HUD!.Agent);

        // 3.6 m at 2 m a second, and the blow lands 0.4 s into its clip.
        Until(() => foe.HP < foe.MaxHP, "its first blow", 3.5f);
        Assert.Equal(foe.MaxHP - 34, foe.HP);
        // The foe is straight ahead at X 0. An old charge towards X 7 or an old throw would carry
        // the unit sideways.
        Assert.InRange(unit.Position.X, -0.3f, 0.3f);
    }

    [Fact]
    public void What_a_script_changes_on_clips_goals_and_costs_ends_with_the_life()
    {
        var unit = Standing(0, Pikeman, 0, 4);
        unit.AnimSet.SetMoveAnim("Idle");
        unit.AnimManager.GetAnimationState("Run")!.Speed = 3;
        unit.BlackBoard.GoapGoToRelevancy = 900;
        unit.GoapManager.GetAction(GoapActionType.GoTo)!.Cost = 70;
        Bury(unit);

        Assert.Same(unit, Standing(0, Pikeman, 0, 4));

        // The first life had Idle, 3, 900 and 70 in these places, so a value that lives on cannot
        // pass for the expected one.
        Assert.Equal(("Run", 1f), (unit.AnimSet.GetMoveAnim(), unit.AnimManager.GetAnimationState("Run")!.Speed));
        Assert.Equal((10f, 5f), (unit.BlackBoard.GoapGoToRelevancy, unit.GoapManager.GetAction(GoapActionType.GoTo)!.Cost));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_missing_birth_effect_holds_the_unit_for_three_seconds_and_one_line(bool isRestoredFromPool)
    {
        var effect = MissBirthEffect();
        if (isRestoredFromPool)
        {
            // The effect is the very object in the animation record, so a change of its name
            // applies to the next spawn. The first life is to pass without the missing effect, and
            // only the second is to meet it.
            effect.EffectPrefabName = "";
            Bury(Standing(0, Pikeman, 0, 4));
            effect.EffectPrefabName = "No_Such_Puff";
        }

        var unit = Battle.Spawn(0, Pikeman, 0, 4, record => record.bIsSyn = isRestoredFromPool);
        // Taken right after the spawn, to show below that the unit's own clock stands still while
        // it waits.
        var age = unit.m_fSinceTimeLogic;

        // At 2.8 s the hold of three seconds is still on; 0.4 s later, at 3.2 s, it must be over
        // and the clock must run.
        Run(2.8f);
        Assert.Equal(age, unit.m_fSinceTimeLogic);
        Run(0.4f);
        Assert.True(unit.IsVisible && unit.m_fSinceTimeLogic > age);
        Until(() => unit.Position.Z < 3, "the march", 3);

        // Loading the missing prefab reports errors of its own, which name it. They are left out
        // so that the single line about the hold can be counted.
        var lines = TakeErrors().Where(line => !line.Contains("no_such_puff", StringComparison.OrdinalIgnoreCase));
        Assert.Contains("CheckPreLoad greater than 3 seconds. Agent.name=pikeman(Clone),WaitPreLoadBulletEffect=False"
            + ",WaitPreLoadAnimEffect=True,WaitPreLoadAnimAudio=False", Assert.Single(lines));
    }

    [Fact]
    public void Between_people_no_birth_waits_for_an_effect()
    {
        MissBirthEffect();
        Own.Run("ScriptOverrides.Set('RoomCreateData.get_TurnLength', function() return 10000 end)");
        var unit = Battle.Spawn(0, Pikeman, 0, 4);

        // Two seconds are fewer than the three that a hold lasts, so a unit born by now has not
        // waited for the effect.
        Run(2);

        Assert.True(unit.IsVisible && unit.IsBorned);
        TakeErrors(); // of the load
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_unit_killed_while_it_waits_for_its_effects_fights_in_its_next_life(bool isRestored)
    {
        var foe = Standing(1, Ram, 0, -3);
        var effect = MissBirthEffect();
        var unit = Battle.Spawn(0, Pikeman, 0, 0);
        // One second is well inside the hold of three, so the unit dies while it still waits.
        Run(1);
        Bury(unit);
        // Only lines that name the prefab are allowed; a line about three seconds of waiting would
        // mean that the dead unit went on waiting.
        Assert.All(TakeErrors(), line => Assert.Contains("no_such_puff", line, StringComparison.OrdinalIgnoreCase));
        // The second life has no missing effect, so any delay in it would come from the first.
        effect.EffectPrefabName = "";

        Assert.Same(unit, Battle.Spawn(0, Pikeman, 0, 0, record => record.bIsSyn = isRestored));

        Until(() => foe.HP < foe.MaxHP, "its first blow", 4);
        Assert.True(unit.IsVisible);
    }

    [Fact]
    public void A_unit_that_the_server_restores_is_there_at_once_in_any_life()
    {
        // The first round gets a new unit and the second a pooled one, and both must take the
        // restored values.
        for (var life = 1; life <= 2; life++)
        {
            var unit = Battle.Spawn(0, Pikeman, 0, 4, record => (record.bIsSyn, record.MaxHp, record.CurHp) = (true, 320, 120));

            // No frame runs between spawn and assert: a restored unit skips the wait for its
            // birth.
            Assert.True(unit.IsBorned && unit.IsVisible);
            Assert.Equal((120f, 320f), (unit.HP, unit.MaxHP));
            // Half a metre at the pikeman's 2 m a second takes 0.25 s, so one second is ample only
            // if no birth comes first.
            Until(() => unit.Position.Z < 3.5f, "the march", 1);
            Bury(unit);
        }
    }

    [Fact]
    public void A_place_that_is_no_number_costs_one_line_and_makes_no_unit()
    {
        var soldier = Battle.Spawn(0, Pikeman, 0, 4);

        var id = Battle.Add(0, Pikeman, 0, float.NaN);
        // The march shows that the bad entry did not stop the battle for others, and gives it time
        // to be dealt with before the asserts.
        Until(() => soldier.Position.Z < 3, "the march of the other", 5);

        Assert.Contains("not created: position", Assert.Single(TakeErrors()));
        Assert.Null(Battle.Room.GetUnit(0, id));
        Assert.Same(soldier, Assert.Single(AgentManager.Instance.GetSelfAgentList().Values));
    }

    [Fact]
    public void Nobody_gets_more_units_than_a_server_could_give_him()
    {
        // Ten more than the limit, so some requests must be refused and not just the last one.
        for (var i = 0; i < 310; i++)
            Battle.Add(1, Palisade, 0, -10);

        Frame(2);

        Assert.Equal(300, Battle.Room.GetPlayer(1)!.Units.Count);
        ExpectError("he has 300");
    }

    [Fact]
    public void Behind_the_result_no_lifetime_ends()
    {
        var wall = Standing(0, Palisade, 0, 5);
        // The cast cuts the fraction off the unit's age, so the end is between one and two seconds
        // away, well inside the five that follow.
        wall.LifeTime = (int)wall.m_fSinceTimeLogic + 2;

        Battle.Room.EndCombat();
        Battle.Run(5);

        Assert.True(wall.IsAlive);
    }

    [Fact]
    public void A_pause_holds_lifetimes_states_and_bodies()
    {
        var wall = Standing(0, Palisade, 5, 5);
        var body = Standing(0, Archer, -5, 5);
        var hurried = Standing(0, Pikeman, 0, 5);
        // With the fraction cut off, between two and three seconds are left to the wall.
        wall.LifeTime = (int)wall.m_fSinceTimeLogic + 3;
        hurried.AddState(March);
        Hit(body, body.MaxHP);

        Battle.Room.Pause();
        // Ten seconds would outlast the wall, the state and the body if the pause did not hold
        // them.
        Run(10);
        Battle.Room.Resume();
        // After 1.5 s of real play all three must still be there; after 3.5 s more, five in all,
        // all three must have ended.
        Run(1.5f);
        Assert.True(wall.IsAlive && hurried.IsHaveState(March) && body.Unit is not null);

        Run(3.5f);
        Assert.False(wall.IsAlive || hurried.IsHaveState(March) || body.Unit is not null);
    }

    [Theory]
    [InlineData("InitEffect1")] // before it has a planner, a body or a bar
    [InlineData("IDBornSkill")]
    public void A_building_that_its_own_set_up_kills_is_never_seen_and_blocks_no_drop(string cause)
    {
        // The rows form a chain: skill 701 leads to subskill 701, that to state effect 31 and that
        // to effect 701. The number 701 is used in both effectdata and skill because the cause
        // column of the building points to an effect in one case and to a skill in the other.
        Own.Row("effectdata", 701, like: 500, ("EffectNo", 400), ("CalcType", 2), ("param1", 1));
        Own.Row("stateeffect", 31, like: Blow, ("ActObj", 1), ("IDEffect1", 701), ("EffectLevel1", -100_000));
        Own.Row("subskill", 701, like: 101, ("IDDamage1", 31), ("ShootTime1", 0));
        Own.Row("skill", 701, like: 101, ("IDSkillSub0", 701));
        Own.Row("npcdata", 161, like: Palisade, (cause, 701), ("InitEffectLevel1", -100_000), ("BornSkillLevel", 1));
        var grid = Battle.Room.StageConfig!.AreaGridData!;
        // A copy, since the grid's own bits change while a building stands on it.
        var free = grid.Bits.ToArray();
        Battle.Add(0, 161, 0, 10);

        // Looks after each single frame, because a building shown for just one frame would already
        // be wrong. The pattern also accepts that there is none.
        for (var i = 0; i < 60; i++)
        {
            Frame();
            Assert.False(Scenes.First<AgentBuilding>() is { IsVisible: true });
        }

        Run(2);
        Assert.Equal(free, grid.Bits);
        Assert.Equal(0, NewPool.Buildings!.ActiveCount);
    }

    [Fact]
    public void The_caster_of_a_card_leaves_though_it_is_hurt()
    {
        Battle.Cast(0, 142, 0, 0);
        Agent? caster = null;
        Until(() => (caster = Scenes.First<Agent>()) is { IsForUseSkill: true, IsBorned: true }, "the caster", 5);

        // The hit lands after the birth and before the release; the caster must still be released
        // within the limit.
        caster!.SetCurHP(1, 2, Blow, -100_000, false);

        Until(() => caster.IsReleased, "its end", 20);
    }

    [Fact]
    public void A_unit_that_has_no_planner_stands_there_and_breaks_nothing()
    {
        // The overridden type yields no planner. The run and the burial then take the unit through
        // ordinary frames and a death without one.
        Own.Run("ScriptOverrides.Set('AgentMonster.GetAIType', function() return TsAIType.CAIInvaild end)");

        var unit = Battle.Spawn(0, Pikeman, 0, 4);
        ExpectError("invalid agent type");
        Run(2);
        Bury(unit);
    }

    [Fact]
    public void A_body_waits_for_its_bullets_and_a_fallen_base_stays_as_a_ruin()
    {
        var castle = Standing(1, Base, 0, -8);
        var archer = Standing(0, Archer, 0, 8);
        Assert.Equal((true, false), (castle.Node.Find("main")!.Active, castle.Node.Find("ruin")!.Active));
        // Raised by hand to stand for a bullet still in use, and lowered again below.
        archer.beBulletUsedConut++;

        Hit(archer, archer.MaxHP);
        castle.OnDeath(DeathType.Default, -1, -1);
        // Far longer than a body otherwise stays, so only the count can be holding the archer
        // back.
        Run(6);
        Assert.NotNull(archer.Unit);

        archer.beBulletUsedConut--;
        Run(0.5f);
        Assert.Null(archer.Unit);
        // Unlike a soldier's body, the fallen base is still registered after all this time.
        Assert.Same(castle, DeathAgentMng.GetDeathAgent(1, castle.UnitId));
        Assert.Equal((false, true), (castle.Node.Find("main")!.Active, castle.Node.Find("ruin")!.Get<Drawable>()!.IsRunning));
    }

    [Fact]
    public void A_script_hears_of_each_life_but_starts_once_and_its_errors_do_not_stop_a_death()
    {
        // Each handler adds its name and, if the second argument is numeric, that number. OnBeKill
        // records itself before it raises the error, so the list shows the call although it fails.
        Own.Script("Game.RoomUnit.probe", """
            local function hear(name) return function(_, detail) G.heard = G.heard .. name .. (tonumber(detail) or '') .. ' ' end end
            Start, OnLifeStart, OnEnterFight = hear('Start'), hear('OnLifeStart'), hear('OnEnterFight')
            OnKill, OnTimer = hear('OnKill'), hear('OnTimer')
            function OnBeKill(agent, deathType)
              hear('OnBeKill')(agent, deathType)
              error('spoilt ' .. deathType)
            end
            """);
        Own.Row("npcdata", 161, like: Pikeman, ("ScriptFile", "probe"));
        // Has to come before the spawn: the handlers append to this text, and Lua cannot
        // concatenate nil.
        Own.Run("G.heard = ''");
        var victim = Standing(1, Archer, 5, 0);
        var unit = Standing(0, 161, 0, 0);

        unit.TimerManager.AddTimer(7, 0.1f, 1);
        Run(0.2f);
        // The victim's health is taken in the name of player 0 and this unit, which makes the unit
        // the killer and leads to OnKill.
        victim.SetCurHP(0, (short)unit.UnitId, Blow, -victim.MaxHP, false);
        Bury(unit);
        ExpectError("spoilt");
        Assert.Same(unit, Standing(0, 161, 0, 0));
        unit.SetCurHP(0, 2, Blow, -300, false);

        ExpectError("spoilt");
        // Start appears in the first life only, while OnEnterFight and OnLifeStart come in both.
        // OnTimer7 stands once because the timer was added for a single firing.
        Assert.Equal("OnEnterFight Start OnLifeStart OnTimer7 OnKill OnBeKill0 OnEnterFight OnLifeStart OnBeKill2 ", Own.Run("return G.heard").ToString());
    }

    [Fact]
    public void Three_battles_in_a_row_leave_nothing_behind()
    {
        var commands = AgentActionFactory.ActionsInAction.Count;
        for (var round = 0; round < 3; round++)
        {
            var tower = Battle.Spawn(1, Watchtower, 0, -4);
            var units = new Agent[6];
            for (var i = 0; i < units.Length; i++)
                units[i] = Battle.Spawn(i % 2, i < 2 ? GooseGirl : Pikeman, i - 3, i % 2 == 0 ? 3 : -3);

            // The battle is cut off at the first death, so bodies, living units and the tower are
            // all present when it is torn down.
            Until(() => units.Any(unit => unit.IsReleased), "a death");
            var body = units.First(unit => unit.IsReleased);
            // Read before the room goes, since the lookups after it need them.
            var (player, unitId) = (body.Player!.PlayerId, body.UnitId);
            var nodes = units.Append(tower).Select(unit => unit.Node.Id).ToList();
            var room = Battle.Room;
            Assert.Same(body, DeathAgentMng.GetDeathAgent(player, unitId));

            Room.Destroy();
            // Destroying the room empties the register of the dead but does not yet destroy the
            // body itself.
            Assert.True(body.Exists() && DeathAgentMng.GetDeathAgent(player, unitId) is null);
            LeaveBattle();

            Assert.All(nodes, id => Assert.Null(AgentManager.Instance.FindAgentByID(id)));
            // Pooled units are counted too: after the battle none may be left even in reserve.
            Assert.Equal((0, 0), (NewPool.Npc!.ActiveCount + NewPool.Npc.PoolCount, NewPool.Buildings!.ActiveCount));
            Assert.Equal(commands, AgentActionFactory.ActionsInAction.Count);
            Assert.True(room.StartHandler is null && room.EndHandler is null);
            Assert.False(((AgentBuilding)tower).BuildingBase.Exists());
            Assert.Null(Scenes.First<PathfindingAgentObstacle>());
        }
    }

    private AnimEventEffectData MissBirthEffect()
    {
        Own.Animation("pikeman", BirthWithMissingEffect);
        var record = ResourceLoadManager.Instance.GetAnimation("pikeman")!;
        // Returns the object inside the loaded record and not a copy, which lets tests change the
        // name between two lives.
        return record.ExtensionDataList[0].EventList![0].EffectDataList![0];
    }

    /// <summary>
    /// Puts the unit into the named condition just before it is buried. All cases but one then run
    /// five frames, so that the condition takes hold while the unit lives.
    /// </summary>
    private static void Befall(Agent unit, string how, Agent friend, Agent foe)
    {
        switch (how)
        {
            case "frozen":
                unit.AddState(Frost);
                break;

            case "frozen with a charge waiting":
                unit.AddState(Frost);
                // Lets the freeze set in first, so that the charge finds the unit unable to move
                // and stays waiting.
                Frame(3);
                unit.AddChargeData("Run", 0.5f, new Vector3(7, 0, 3));
                break;

            case "charging":
                unit.AddChargeData("Run", 2, new Vector3(7, 0, 3));
                break;

            case "thrown back":
                unit.SetKnockbackData("Injury", 2, 4, new Vector3(1, 0, 3));
                break;

            case "varnished and hurried":
                unit.AddState(Varnish);
                unit.AddState(March);
                unit.ChangeSelectShader(isFriend: true);
                break;

            case "hating":
                unit.FirstAddHateIntoRange(foe, 5);
                break;

            case "master":
                friend.Master = unit;
                Hireling.RestHirelingPos(friend, Del: false);
                break;

            case "hireling":
                unit.Master = friend;
                Hireling.RestHirelingPos(unit, Del: false);
                break;

            case "invulnerable, with a timer and a clip waiting":
                unit.Invulnerable = true;
                unit.TimerManager.AddTimer(1, 0.5f);
                unit.PlayAnim("Injury");
                // Returns past the five frames, because the timer and the clip are meant to be
                // still waiting when the unit dies.
                return;

            case "told not to attack":
                unit.GoapManager.SetGoalEnabled(GoapGoalType.AttackTarget, false);
                break;

            case "striking":
                // The foe is 9 m away, and the wider range makes sure it is found. The wait then
                // ends as the attack begins, so the unit dies in mid-strike.
                unit.AttributeBasic.SearchRange = 20;
                Until(() => unit.BlackBoard.MotionType == MotionType.Attack, "the attack", 8);
                break;
        }

        Frame(5);
    }

    private static List<string> TakeErrors()
    {
        // Copied before the clearing, which would otherwise empty the returned list as well.
        var lines = Headless.Errors.ToList();
        Headless.Errors.Clear();
        return lines;
    }
}
