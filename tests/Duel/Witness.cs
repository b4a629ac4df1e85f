using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text;

namespace Duel;

/// <summary>Stands behind the game in the order of calls, and notes all units after each fixed step of a fight.</summary>
public sealed class Witness : Component, IFixedStep
{
    /// <summary>
    /// Numbers for each unit: who it is, its place, its hit points and where it looks, bit for bit, and a sum of its states:
    /// who is slow for longer walks elsewhere only seconds later. In front of them, as if it were unit 0, the state of the
    /// random numbers, and the spare units, buildings and bullets: what is built anew begins a step later.
    /// </summary>
    internal const int Fields = 6;

    private static readonly List<int> _units = [];
    private static SortedList<int, (int[] Units, string Trace)>? _seen;
    private static bool _traces;

    internal static void Begin(bool traces) => (_seen, _traces) = ([], traces);

    /// <summary>By step.</summary>
    internal static SortedList<int, (int[] Units, string Trace)> Take()
    {
        var seen = _seen ?? [];
        _seen = null;
        return seen;
    }

    public void FixedStep()
    {
        if (_seen is null || Room.Current is not { IsFighting: true } room || TsTime.IsPause)
            return;

        _units.Clear();
        _units.AddRange(0, StateOfChance(), NewPool.Npc!.PoolCount, NewPool.Buildings!.PoolCount, NewPool.Bullet!.PoolCount, 0);
        foreach (var agent in Agents(room))
        {
            _units.Add(agent.OwnerId << 16 | agent.UnitId);
            _units.AddRange(Bits(agent.Node.Position.X), Bits(agent.Node.Position.Z), Bits(agent.HP), Bits(agent.Node.Angles.Y));
            _units.Add(SumOfStates(agent.AttributeEffect));
        }

        _seen[room.mFrameCount] = ([.. _units], _traces ? Trace(room) : "");
    }

    private static IEnumerable<Agent> Agents(Room room)
    {
        foreach (var player in room.Players)
        {
            foreach (var entry in player.Units)
            {
                if (entry.Unit is { mHasDestroyed: false, Agent: { } agent })
                    yield return agent;
            }
        }
    }

    // The runtime shows it to nobody.
    private static int StateOfChance()
    {
        static object Get(object? owner, Type type, string field) =>
            type.GetField(field, BindingFlags.Instance | BindingFlags.Static | BindingFlags.NonPublic)!.GetValue(owner)!;

        var kind = Get(Get(null, typeof(Chance), "_random"), typeof(Random), "_impl");
        var source = Get(kind, kind.GetType(), "_prng");
        var numbers = (int[])Get(source, source.GetType(), "_seedArray");
        return numbers.Aggregate((int)Get(source, source.GetType(), "_inext"), (sum, number) => unchecked(31 * sum + number));
    }

    private static int SumOfStates(AttributeEffect effects)
    {
        var sum = (int)effects.StatusManager._held;
        foreach (var state in StatesOf(effects.BuffManager))
            sum = unchecked(31 * (31 * (31 * sum + state.BuffId) + state.Layer) + Bits(state.Time));

        return sum;
    }

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "_buffList")]
    private static extern ref List<Buff> StatesOf(BuffManager manager);

    private static int Bits(float value) => BitConverter.SingleToInt32Bits(value);

    // What the units are about to do, which differs first.
    private static string Trace(Room room)
    {
        var text = new StringBuilder();
        text.Append(CultureInfo.InvariantCulture, $"time {TsTime.time:R}, beat {GlobalManager.CurFrameCount % 30}\n");
        foreach (var agent in Agents(room))
        {
            var (place, goal, target) = (agent.Position, agent.BlackBoard.Destination, agent.TargetManager.DesiredTarget);
            text.Append(CultureInfo.InvariantCulture, $"    {agent.OwnerId}.{agent.UnitId} row {agent.ExcelId}");
            text.Append(CultureInfo.InvariantCulture, $" at {place.X:R} {place.Z:R} to {goal.X:R} {goal.Z:R}, {agent.HP:R} points");
            text.Append(CultureInfo.InvariantCulture, $", {agent.AnimFsm.CurrentState?.GetType().Name}, target {target?.OwnerId}.{target?.UnitId}");
            text.Append(CultureInfo.InvariantCulture, $", age {agent.m_fSinceTimeLogic:R}{(agent.IsBorned ? "" : ", unborn")}");
            foreach (var state in StatesOf(agent.AttributeEffect.BuffManager))
                text.Append(CultureInfo.InvariantCulture, $", state {state.BuffId} for {state.Time:R} s");

            text.Append('\n');
        }

        return text.ToString();
    }
}
