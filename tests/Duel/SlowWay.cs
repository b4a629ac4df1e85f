/*
 * Delays the messages between the game and its battle server by holding them in two queues until
 * they are due. Lay hands three callbacks to the scripts and overrides updating, receiving and
 * sending. The overrides ask HoldReceived or HoldSent, which queue a message and return true, or
 * return false to let it pass at once. Deliver runs before each network update and passes on what
 * is due. Until Set gives a lag, nothing is held.
 */
using System.Text;

namespace Duel;

/// <summary>The way to the battle server and back takes its time, in both directions.</summary>
internal static class SlowWay
{
    private const string Script = """
        ScriptOverrides.Set('NetworkManager.Update', function(network)
          G.deliver()
          ScriptOverrides.Original('NetworkManager.Update', network)
        end)
        ScriptOverrides.Set('NetworkManager.OnReceiveMessage', function(network, id, data, version)
          if not G.holdReceived(id, data) then
            ScriptOverrides.Original('NetworkManager.OnReceiveMessage', network, id, data, version)
          end
        end)
        ScriptOverrides.Set('Connection.Send', function(connection, id, body, version, most)
          if connection ~= NetworkManager.Instance.RoomConnection or not G.holdSent(id, body) then
            ScriptOverrides.Original('Connection.Send', connection, id, body, version, most)
          end
        end)
        """;

    private static readonly Queue<(float Due, Action Do)> Coming = [], Going = [];
    /// <summary>
    /// _lastComing and _lastGoing keep the latest due time given out in each direction, and Due
    /// does not go below them, so jitter cannot let one message overtake another. With a lag of 0.2
    /// and a jitter of 0.1, a message waits 0.1 to 0.15 seconds each way, or longer behind a later
    /// one.
    /// </summary>
    private static float _lag, _jitter, _lastComing, _lastGoing;
    private static Random _random = new(1);
    /// <summary>
    /// True while Deliver runs, so that the messages it passes on go through the overrides instead
    /// of being queued again.
    /// </summary>
    private static bool _delivers;

    public static void Lay()
    {
        // The callbacks are in place before the script is created, because its overrides call
        // them.
        LuaManager.SharedEnv["deliver"] = ScriptValue.From<Action>(Deliver);
        LuaManager.SharedEnv["holdReceived"] = ScriptValue.From<Func<int, ByteBuffer?, bool>>(HoldReceived);
        LuaManager.SharedEnv["holdSent"] = ScriptValue.From<Func<int, ByteBuffer?, bool>>(HoldSent);
        LuaModules.All["duel.way"] = Encoding.UTF8.GetBytes(Script);
        LuaScript.Create("duel.way");
    }

    public static void Set(float seconds, float jitter, int seed) => (_lag, _jitter, _random) = (seconds, jitter, new Random(seed));

    /// <summary>What is under way is lost with the connection.</summary>
    public static void Cut()
    {
        Coming.Clear();
        Going.Clear();
        NetworkManager.Instance.RoomConnection.Disconnect();
    }

    // In order, as a stream is.
    private static float Due(ref float last) => last = Math.Max(last, Clock.RealNow + _lag / 2 + _jitter / 2 * _random.NextSingle());

    private static bool HoldReceived(int id, ByteBuffer? data)
    {
        // Only ids from 15000 to 19999 are held. Once the lag is back at zero, new messages still
        // queue up as long as older ones wait, which keeps the order.
        if (_delivers || _lag == 0 && Coming.Count == 0 || id is < 15000 or >= 20000)
            return false;

        // Takes only the bytes from Postion on, so the held message begins where the reader stood.
        var copy = data is null ? null : new ByteBuffer(data.ToArray[data.Postion..]);
        Coming.Enqueue((Due(ref _lastComing), () => NetworkManager.Instance.OnReceiveMessage(id, copy, 0)));
        return true;
    }

    private static bool HoldSent(int id, ByteBuffer? data)
    {
        if (_delivers || _lag == 0 && Going.Count == 0)
            return false;

        var copy = data is null ? null : new ByteBuffer(data.ToArray);
        Going.Enqueue((Due(ref _lastGoing), () => NetworkManager.Instance.RoomConnection.Send((ushort)id, copy, 0, 10_000)));
        return true;
    }

    private static void Deliver()
    {
        _delivers = true;
        foreach (var way in (Queue<(float Due, Action Do)>[])[Going, Coming])
        {
            // Due times do not fall within a queue, so the first message that is not due ends the
            // search. With the lag at zero, everything that waits goes out at once.
            while (way.TryPeek(out var next) && (next.Due <= Clock.RealNow || _lag == 0))
                way.Dequeue().Do();
        }

        _delivers = false;
    }
}
