/*
 * Tests how units take commands, from pooled actions at the bottom to orders given by scripts at
 * the top. Actions come from AgentActionFactory and go back to it, a manager drops finished ones
 * step by step, and a unit's AgentOrderManager turns orders into movement. The tests place units
 * with inherited helpers, let time run and then compare positions, hit points or the state of the
 * pool.
 */
using static Meridel.AgentActionFactory;

namespace Whole.Tests;

public sealed class CommandTests : UnitsOnMeadow
{
    [Fact]
    public void A_command_from_the_pool_has_nothing_of_its_last_use_and_serves_one_unit()
    {
        // Emptied first, so that a leftover of earlier play cannot come out in place of the
        // command returned below.
        UnusedActions[(int)ActionType.Goto].Clear();
        var command = (AgentActionGoTo)Create(ActionType.Goto)!;
        var version = command.Version;
        command.FollowType = AgentActionGoTo.EFollwType.Speedup;
        command.SetFailed();

        Return(command);
        // Returned twice on purpose: if the pool kept it twice, again and other would be one
        // object shared by two units.
        Return(command);
        var again = Create(ActionType.Goto);
        var other = Create(ActionType.Goto);

        Assert.True(again == command && other != command);
        Assert.True(command is { FollowType: AgentActionGoTo.EFollwType.None } && command.IsActive() && command.Version != version);
        Assert.Null(Create(ActionType.Count));
        ExpectError("Unknown AgentAction!");
        Return(again);
        Return(other);
    }

    [Fact]
    public void A_tower_that_is_sent_away_shoots_on()
    {
        var (tower, foe) = (Battle.Spawn(0, Watchtower, 0, 4), Standing(1, Bear, 0, 0));
        UntilBorn(tower);
        tower.AgentOrderManager.CreateOrderGoto(-Vector3.UnitZ);

        var before = foe.HP;
        Run(5);

        Assert.True(foe.HP < before);
    }

    [Fact]
    public void Finished_commands_leave_one_a_step_the_newest_first()
    {
        // A manager made by the test, stepped by the explicit Update calls below.
        var manager = new AgentActionManager(Standing(0, Pikeman, 0, 4));
        var first = FailedGoTo(1);
        var second = FailedGoTo(2);
        // With goals at X = 1 and X = 2 waiting, the manager reports the one added first.
        Assert.Equal(1, manager.TargetPos.X);

        manager.Update();
        // Both have failed already, yet one Update gives back just the second; the first has to
        // wait for the next.
        Assert.Equal((false, true), (first.IsUnused(), second.IsUnused()));

        manager.Update();
        Assert.Equal(Vector3.Zero, manager.TargetPos);

        AgentActionGoTo FailedGoTo(float x)
        {
            var command = (AgentActionGoTo)Create(ActionType.Goto)!;
            command.FinalPosition = new Vector3(x, 0, 0);
            command.SetFailed();
            manager.ActionAdd(command);
            return command;
        }
    }

    [Fact]
    public void A_script_gets_what_members_hand_back_through_their_arguments()
    {
        var master = Standing(0, Pikeman, 0, 4);
        var unit = Standing(0, Pikeman, 3, 4);
        master.Node.Rotation = Quaternion.Identity;

        var answer = Own.Run($$"""
            local master, unit = Room.Current:GetUnit(0, {{master.UnitId}}).Agent, Room.Current:GetUnit(0, {{unit.UnitId}}).Agent
            unit.Master = master
            Hireling.RestHirelingPos(unit, false)
            local place = Hireling.GenerateSentryPos(unit, Vector3(0, 0, 0))

            unit:AddStatus(StatusType.GoodStatusDamageCounteract, master, -1, 5, 30)
            local _, left = unit:CastStatusValue(StatusType.GoodStatusDamageCounteract, 50)

            local bag = ItemPanel()
            bag:InitPanel(ItemPanelType.ItemPanelPack)
            bag:AddGroupItem({ 10001 }, { 100 })
            local _, slots = bag:CheckIsSpaceEnough(10001, 99, bag.ItemPosTotal)
            return string.format('%g %g %g', place.Z, left, slots)
            """);

        // The script gets ref and out arguments as further return values, after the method's own
        // result if it has one. The place is 4 - 6 / 4 = 2.5, behind a master at z = 4; a shield
        // of 30 leaves 20 of the 50 damage; 3 is the slot count that CheckIsSpaceEnough hands
        // back.
        Assert.Equal("2.5 20 3", answer.ToString());
    }

    [Fact]
    public void A_script_sends_a_unit_somewhere_and_stops_it()
    {
        var unit = Standing(0, Pikeman, 0, 4);
        var orders = $"Room.Current:GetUnit(0, {unit.UnitId}).Agent.AgentOrderManager";

        Own.Run($"""
            local order = AgentOrderFactory.Create(AgentOrder.EOrderType.Goto)
            order.Position = Vector3(6, 0, 4)
            {orders}:OrderAdd(order)
            """);
        Run(5);
        AssertAt(6, 4, unit.Position, within: 1);

        // The same order comes from the pool, and leads on from where the unit stands.
        Own.Run($"{orders}:CreateOrderGoto(Vector3(0, 0, 1))");
        // CreateOrderGoto takes a direction, not a place: the goal lies 5 m that way from the
        // unit.
        Assert.Equal(unit.Position + 5 * Vector3.UnitZ, unit.BlackBoard.DesiredPosition);
        Run(1);

        Own.Run($"{orders}:CreateOrderStop()");
        // The stop gets a moment to take effect before the position is noted for the comparison at
        // the end.
        Run(0.2f);
        var stop = unit.Position;
        Own.Run($"{orders}:OrderAdd(AgentOrder())");
        ExpectError("Invalid order type.");
        Run(1);
        AssertAt(stop.X, stop.Z, unit.Position);
    }
}
