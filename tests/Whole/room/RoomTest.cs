using Lua;

namespace Whole.Tests;

/// <summary>
/// A room without its stage, for all that needs no unit: it is made in the city, with the real tables and layout.
/// Player 0 is at z 20, player 1 at z -20; their lines run from 15 to -10 and from -15 to 10.
/// </summary>
public abstract class RoomTest : WholeGame
{
    protected const int AgainstComputer = TestBattle.AgainstComputer, TwoPlayers = TestBattle.TwoPlayers;

    private readonly Stack<Action> _undo = new();

    protected RoomTest()
    {
        Own.Script("Game.RoomPlayer", "");
        Replace("Connection.Send", call =>
        {
            var body = (ByteBuffer?)ScriptValue.ToObject(call.Arguments[2], typeof(ByteBuffer));
            Sent.Add((call.GetArgument<int>(1), Convert.ToHexString(body?.ToArray ?? [])));
        });
        Own.Run("ScriptOverrides.Set('NetworkManager.IsRoomServerConnected', function() return not G.isCut end)");
        _undo.Push(() => LuaManager.SharedEnv["isCut"] = LuaValue.Nil);
    }

    /// <summary>To any server, in place of sending it.</summary>
    protected List<(int Id, string Body)> Sent { get; } = [];

    public override void Dispose()
    {
        TestReplay.Pretend(false);
        if (Room.Current is not null)
            Room.DestoryRoom();

        while (_undo.TryPop(out var undo))
            undo();

        ApplicationStatus.ClientState = ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_IN_LOBBY;
        base.Dispose();
    }

    protected static RoomCreateData Record(int stage = TwoPlayers, int localPlayer = 0, int[]? teams = null)
    {
        var record = new RoomCreateData { RoomId = 7, StageId = stage, LocalPlayerId = localPlayer };
        foreach (var (id, team) in (teams ?? [0, 1]).Index())
        {
            var isComputer = stage == AgainstComputer && id != localPlayer;
            record.AddPlayer(new PlayerCreateData { PlayerId = id, TeamId = team, CampId = team, GlobalId = isComputer ? -1 : id });
        }

        return record;
    }

    protected static Room Create(RoomCreateData record, RoomStatus status = RoomStatus.Invalid)
    {
        Room.Create(record);
        var room = Room.Current!;
        room.SetStatus(status);
        return room;
    }

    /// <summary>At frame 0, on the beat of the slow tiers.</summary>
    protected static Room Fight(int stage = TwoPlayers, int localPlayer = 0)
    {
        Until(() => GlobalManager.CurFrameCount % 30 == 0, "a whole second");
        var room = Create(Record(stage, localPlayer), RoomStatus.Loading);
        room.StartCombat();
        return room;
    }

    /// <summary>As the server deals it, with nothing to load.</summary>
    internal static RoomCard Deal(RoomPlayer player, int cardId, int excelId, int index = -1)
    {
        var row = TableTool.GetBaseCardData(excelId)!;
        var card = new RoomCard { PlayerId = player.PlayerId, CardId = cardId, ExcelId = excelId, Cost = row.Cost, TableData = row };
        player.AddHandCard(card, index);
        return card;
    }

    protected static T As<T>(LuaValue value) => (T)ScriptValue.ToObject(value, typeof(T))!;

    protected List<string> SentAs(int id) => [.. Sent.Where(message => message.Id == id).Select(message => message.Body)];

    /// <summary>In place of a compiled method that returns nothing.</summary>
    protected void Replace(string method, Action<LuaFunctionExecutionContext> body)
    {
        LuaManager.SharedEnv["standIn"] = AsFunction(body);
        Own.Run($"local standIn = G.standIn; G.standIn = nil; ScriptOverrides.Set('{method}', function(...) standIn(...) end)");
    }

    /// <summary>In place of a script's function.</summary>
    protected void Replace(string module, string function, Action<LuaFunctionExecutionContext> body)
    {
        var script = LuaScript.Acquire(module)!.module!;
        var before = script[function];
        script[function] = AsFunction(body);
        _undo.Push(() => script[function] = before);
    }

    /// <summary>Rooms made from now on have that many seats, at z 20, -20, 18, -18.</summary>
    protected void Seat(int count, Action<StageConfig>? change = null)
    {
        var stage = ResourceLoadManager.Instance.GetStage("Meadow_Duel")!;
        var before = stage.Config;
        stage.Config = before.Clone();
        for (var id = 2; id < count; id++)
        {
            var position = new StagePlayerPositionConfig { Position = new Vector3(3, 0, id == 2 ? 18 : -18) };
            stage.Config.PlayerConfig.Add(new StagePlayerConfig { PlayerId = id, PlayerPositionConfigList = [position] });
        }

        change?.Invoke(stage.Config);
        _undo.Push(() => stage.Config = before);
    }

    private static LuaFunction AsFunction(Action<LuaFunctionExecutionContext> body) => new("standIn", (call, _) =>
    {
        body(call);
        return new(call.Return());
    });
}
