/*
 * Calls members of units from Lua, to show that scripts can reach them and get usable results.
 * Most tests go through RunWithUnits, which sets up two opposing pikemen, names them for the
 * script and returns its answer as text. Asserts inside the script cover steps on the way, and the
 * returned text covers the end state. The remaining tests spawn their own units and judge by
 * whether the foe loses health.
 */
namespace Whole.Tests;

/// <summary>Members of a unit that only scripts call.</summary>
public sealed class UnitScriptTests : UnitsOnMeadow
{
    [Fact]
    public void A_script_picks_targets_and_works_the_hate_list()
    {
        // The foe is killed just before the answer is put together, so the desired target must
        // have become nil. The range of 7.9 comes back as 7, since SearchRange() cuts off the
        // fraction.
        var answer = RunWithUnits("""
            unit:SetAttackData(0, foe)
            assert(unit:GetDesiredTarget() == foe, 'target')
            unit:FirstAddHateIntoRange(foe, 5)
            unit:SetPullHate({ foe })
            unit:ReHateSort()
            assert(unit:GetTargetFromHateList() == foe and unit:GetTargetFromHateListByDis(400) == foe, 'hate')
            unit:ClearHate()
            unit.AttributeBasic.SearchRange = 7.9
            foe:SetCurHP(0, 2, 1, -10000, false)
            return table.concat({ tostring(unit:IsHateEmpty()), tostring(unit:GetDesiredTarget()), unit:SearchRange() }, ' ')
            """);

        Assert.Equal("true nil 7", answer);
    }

    [Fact]
    public void A_script_may_forbid_the_attack_as_any_life_begins()
    {
        Own.Script("Game.RoomUnit.probe", """
            function OnLifeStart(agent) agent.GoapManager:SetGoalEnabled(GoapGoalType.AttackTarget, false) end
            """);
        Own.Row("npcdata", 161, like: Pikeman, ("ScriptFile", "probe"));
        var foe = Standing(1, Ram, 0, -1);
        // The second round gets the unit back from the pool, so the script's ban has to be made
        // again as that life begins.
        for (var life = 1; life <= 2; life++)
        {
            var unit = Battle.Spawn(0, 161, 0, 1);
            Run(5);
            // The target shows that the unit did notice the foe 2 m away; the full health shows
            // that it held back all the same.
            Assert.Equal((foe, foe.MaxHP), (unit.GetDesiredTarget(), foe.HP));
            Bury(unit);
        }
    }

    [Theory]
    [InlineData(SkillIndexMonster.SkillAuto1)] // empty
    [InlineData(SkillIndexMonster.SkillDeath)]
    public void A_skill_that_no_attack_can_use_does_not_disarm_whom_a_script_asks_for_it(SkillIndexMonster slot)
    {
        var unit = Standing(0, Pikeman, 0, 1);
        var foe = Standing(1, Ram, 0, -1);
        // Fills the death slot, so that the second case asks for a skill that exists but is not
        // for attacking; the first case asks for an empty slot.
        unit.SkillManager.SetSkill((int)SkillIndexMonster.SkillDeath, 101, 1);

        unit.SetAttackData((int)slot, foe);

        Until(() => foe.HP < foe.MaxHP, "the blow", 5);
    }

    [Fact]
    public void A_script_sends_a_unit_on_a_charge_of_two_legs()
    {
        // The first leg is a distance: 3 m ahead from z 4, with the rotation reset, ends at z 7.
        // The second is a point, also at z 7. The limit of three in the loop stops an enumerator
        // that would not end.
        var answer = RunWithUnits("""
            unit.Rotation = Quaternion.Identity
            unit:AddChargeData('Run', 0.5, 3)
            unit:AddChargeData('Run', 0.5, Vector3(4, 0, 7))
            local charge = unit.BlackBoard.ActionDataCharge
            assert(charge:GetNode(-1) == nil and charge:GetNode(2) == nil, 'beyond the legs')
            local legs, depths = charge:GetEnumerator(), {}
            while legs:MoveNext() and #depths < 3 do
              depths[#depths + 1] = string.format('%g', legs.Current.Target.Z)
            end
            return table.concat(depths, ' ')
            """);
        // Two legs of 0.5 s each are over well within this time.
        Run(1.5f);

        Assert.Equal("7 7", answer);
        // RunWithUnits does not hand the unit over, so it is fetched by its id, which has to be 4
        // here.
        var unit = Battle.Room.GetUnit(0, 4)!.Agent!;
        AssertAt(4, 7, unit.Position, within: 0.2f);
        Assert.Null(unit.BlackBoard.ActionDataCharge.GetNode(0));
    }

    [Fact]
    public void A_script_searches_by_both_shapes_and_by_range()
    {
        var answer = RunWithUnits("""
            local registry = AgentManager.Instance
            local circle, rectangle, enemies = {}, {}, {}
            registry:QueryAgentByCollider(Vector3(0, 0, 0), 5, CampType.Camp1, RelationType.Neutral, circle)
            registry:QueryAgentByCollider(Vector3(0, 0, -4), 5, 1, CampType.Camp1, RelationType.Neutral, rectangle)
            assert(registry:QueryAgent(AgentQuery.SearchEnemy(unit, 10), enemies) == foe, 'nearest')
            assert(AgentManager.GetTargetPos(unit, foe).Z == AgentManager.GetTargetPos(unit.Position, foe).Z, 'surface')
            return table.concat({ #circle, #rectangle, #enemies, registry:GetSelfAgentList().Count }, ' ')
            """);

        // The circle of 5 around the origin takes in both units at z 4 and -4, the rectangle
        // around z -4 only the foe. One enemy is in range, and one agent is on the own side.
        Assert.Equal("2 1 1 1", answer);
    }

    [Fact]
    public void A_script_steps_the_units_itself()
    {
        var answer = RunWithUnits("""
            local before = unit.m_fSinceTimeLogic
            LGObjectManager.Update(FPS_INTERVAL.FPS_INTERVAL_30)
            return string.format('%.3f', unit.m_fSinceTimeLogic - before)
            """);

        // One step of a thirtieth of a second, taken inside the script so that no other frame
        // comes in between.
        Assert.Equal("0.033", answer);
    }

    /// <summary>The script knows a pikeman at z 4 as "unit" and an enemy one at z -4 as "foe".</summary>
    private string RunWithUnits(string script)
    {
        var unit = Standing(0, Pikeman, 0, 4);
        var foe = Standing(1, Pikeman, 0, -4);
        // The ids are written into the text because the script gets nothing but a string; the
        // locals are visible to it since both parts run as one chunk.
        var units = $"local unit, foe = Room.Current:GetUnit(0, {unit.UnitId}).Agent, Room.Current:GetUnit(1, {foe.UnitId}).Agent\n";
        return Lua(units + script).ToString();
    }
}
