/*
 * Checks which records Room.Create takes, what a new room draws from record and layout, and what
 * is left after DestoryRoom. Tests build their data with Record, change it, and pass it to Create,
 * or to ExpectRefusal where an error is due. Layouts changed by Seat and script functions swapped
 * by Replace are put back in RoomTest.Dispose.
 */
namespace Whole.Tests;

public sealed class RoomCreationTests : RoomTest
{
    /// <summary>
    /// The index in teams is the player's id, the value his team. The layout has two seats, so { 0,
    /// 1, 1 } brings 3 players against 2; { 1, 1 } leaves team 0 empty, and { 0, 0 } makes one team
    /// only.
    /// </summary>
    [Theory]
    [InlineData(new[] { 0, 1, 1 }, "PlayerCount not equal, serverCount=3, localCount=2")]
    [InlineData(new[] { 1, 1 }, "Team is null, teamId=0")]
    [InlineData(new[] { 0, 0 }, "TeamCount too small, count=1")]
    [InlineData(new[] { 0, -1 }, "Team is null, teamId=-1")]
    [InlineData(new[] { 0, 2000000000 }, "Team is null, teamId=2000000000")]
    public void Teams_that_do_not_fit_the_stage_are_refused(int[] teams, string error) =>
        ExpectRefusal(Record(teams: teams), error);

    [Fact]
    public void Players_must_sit_in_the_order_of_their_ids()
    {
        var record = Record();
        record.Players[1].PlayerId = 2;
        ExpectRefusal(record, "PlayerId not equal(1), playerId=2, index=1");

        // The record is in order this time; the wrong id sits in the first seat of the layout.
        Seat(2, layout => layout.PlayerConfig[0].PlayerId = 3);
        ExpectRefusal(Record(), "PlayerId not equal(2), playerId=3, index=0");
    }

    [Fact]
    public void A_stage_that_is_not_there_is_refused()
    {
        ExpectRefusal(Record(stage: 77), "stage 77 has no table row");

        // With a row the stage gets past the table, so this refusal comes from the layout.
        Own.Row("stagedata", 77, like: TwoPlayers, ("DataFile", "Nowhere"));
        ExpectRefusal(Record(stage: 77), "stage 77 has no layout");
    }

    [Fact]
    public void A_second_room_leaves_the_first_as_it_is()
    {
        var room = Create(Record());

        Room.Create(Record(AgainstComputer));

        Assert.Equal((TwoPlayers, false), (room.StageId, room.mIsContainAI));
    }

    [Fact]
    public void Team_mates_share_the_place_of_the_later_one()
    {
        // Seats 2 and 3 lie at x 3, z 18 and -18, hence a destination at z 18 and not 20. Player 4
        // does not exist and is nobody's mate.
        Seat(4);

        var room = Create(Record(localPlayer: 3, teams: [0, 1, 0, 1]));

        Assert.Equal(new Vector3(3, 0, 18), room.LocalTeam!.GetDestination());
        Assert.Equal((0, 1), (room.EnemyPlayer!.PlayerId, room.GetSameTeamPlayer(3)!.PlayerId));
        Assert.Equal((true, false, false), (room.IsSameTeam(0, 2), room.IsSameTeam(0, 1), room.IsSameTeam(0, 4)));
        Assert.False(Room.IsHomeGame);
    }

    [Fact]
    public void In_mirror_mode_the_away_player_stands_where_the_home_player_would()
    {
        // Unmirrored, player 1 stands at z -20. Mirrored he looks towards smaller z, turned by
        // half a circle: (1, 0, 2) becomes (-1, 0, -2).
        var record = Record(localPlayer: 1);
        record.IsImageMode = true;

        var player = Create(record).LocalPlayer!;

        Assert.Equal((20f, -20f), (player.Team.Position.Z, player.Team.GetDestination().Z));
        Assert.Equal((2, 1), (player.Team.LogicPosition, player.Team.DisplayPosition));
        Assert.Equal((-1f, 15f), (player.EnemyDir, player.FrontLinePosition));
        Assert.Equal(new Vector3(-1, 0, -2), Vector3.Transform(new Vector3(1, 0, 2), player.PlayerRotation));
    }

    [Theory]
    [InlineData(TwoPlayers, false, true)]
    [InlineData(AgainstComputer, false, false)]
    [InlineData(TwoPlayers, true, false)]
    public void Only_a_live_battle_empties_the_replay_store(int stage, bool isReplay, bool isRecorded)
    {
        Replace("Game.Room.LGRoom", "OnCreate", _ => { });
        // Gives the store something to lose. Both live cases empty it, though only the one between
        // two players is recorded.
        REC_RecordData.Instance.RecordKeyFrameData(new ByteBuffer([30, 0, 0]));
        TestReplay.Pretend(isReplay);

        var room = Create(Record(stage));

        Assert.Equal((isRecorded, isReplay), (room.IsNeedREC, REC_RecordData.Instance.HasKeyFrameData()));
    }

    [Fact]
    public void The_next_battle_finds_nothing_of_the_last()
    {
        var room = Fight(AgainstComputer);
        var heard = 0;
        // Added after the start, so only the next battle's start could still call it.
        room.StartHandler += () => heard++;
        room.UpdateRoomStateFormServer(300);
        room.SetCombatEndStatus(3, 1);
        room.SetFightElapsed(50);
        room.ChangeTimeScale(4);
        room.StageConfig!.AreaGridData![500] = false;
        room.StageConfig.PlayerConfig[0].UnitConfigList[0].PrefabName = "keep";
        SyncBuffStatus.AttackList.Add(new SyncBuffItem());
        Room.DestoryRoom();

        var next = Fight();

        // The Room object is used again, so a value that is not reset would show below.
        Assert.Same(room, next);
        Assert.Equal((false, false, 0), (next.mIsSyncMsg, next.mIsContainAI, heard));
        Assert.Equal((0, 0, 0, 1f), (next.KeyFrameNoFromServer, next.mLocalStatus, next.CombatPassTime(), Clock.Scale));
        Assert.True(next.StageConfig!.AreaGridData![500]);
        Assert.Equal("base", next.StageConfig.PlayerConfig[0].UnitConfigList[0].PrefabName);
        Assert.Empty(SyncBuffStatus.AttackList);
    }

    [Fact]
    public void A_request_for_a_battle_has_its_wire_form_and_waits_while_one_runs()
    {
        Own.Run("ScriptOverrides.Set('ResourceCountryIsoCodeManager.get_CurrentCountryCode', function() return 'JP' end)");

        // Numbers go low byte first: 1203 is B3040000. Texts follow their length, 05 for Hello,
        // and JP goes out in lower case as 026A70. While a room exists, only LeaveRoom sends.
        Lua("Room.EnterRoomByType(0, 'Hello'); Room.EnterRoom(1203, 6, 'A'); Room.CancelEnterRoom()");
        Create(Record());
        Lua("Room.EnterRoom(1, 6, 'A'); Room.EnterRoomByType(0, 'A'); Room.LeaveRoom()");

        ExpectError("current != null");
        Assert.Equal([(20004, "00FFFFFFFF0548656C6C6F026A70"), (20004, "06B30400000141026A70"), (20005, ""), (10001, "")], Sent);
    }

    [Fact]
    public void A_card_cannot_be_named_twice_for_preloading()
    {
        // The key is the second argument times 10000 plus the card id: 3 gives 31005, -1 gives
        // -8995. The same pair again raises an error, which pcall turns into false.
        var answer = Lua("""
            local record = RoomCreateData()
            record:AddCardId(1005, 3)
            record:AddCardId(1005, -1)
            local twice = pcall(record.AddCardId, record, 1005, 3)
            return record.PreloadCards[31005].Key .. ' ' .. record.PreloadCards[-8995].Value .. ' ' .. tostring(twice)
            """);

        Assert.Equal("1005 -1 false", answer.ToString());
    }

    /// <summary>
    /// A refused room stays in Room.Current without players, and the script is not told. It must be
    /// destroyed here, since a further Room.Create would leave it in place.
    /// </summary>
    private void ExpectRefusal(RoomCreateData record, string error)
    {
        var isScriptTold = false;
        Replace("Game.Room.LGRoom", "OnCreate", _ => isScriptTold = true);

        Room.Create(record);
        Frame(30);

        ExpectError(error);
        Assert.Equal((0, false), (Room.Current!.PlayerCount, isScriptTold));
        Room.DestoryRoom();
        Assert.Null(Room.Current);
    }
}
