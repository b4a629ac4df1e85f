/*
 * Checks what ApplicationStatus derives from the client state, and what it tells the scripts and
 * the lobby server. Hear collects the script calls, and simulated frames move the clock, so 40
 * seconds pass without waiting. The client state, the debug network status and the room are shared
 * by the whole process; Dispose resets them for the tests that follow.
 */
using System.Net.Sockets;
using State = Meridel.ENUM_CLIENT_STATE;

namespace Game.Tests;

public class ApplicationStatusTests : TestGame
{
    private readonly State _before = ApplicationStatus.ClientState;

    public override void Dispose()
    {
        // The frame runs with the overrides already cleared but still in the test's client state,
        // which is put back after it.
        ApplicationStatus.NeedPing = false;
        DebugOption.DebugNetworkStatus = -1;
        Frame();
        ApplicationStatus.ClientState = _before;
        Room.DestoryRoom();
        base.Dispose();
    }

    /// <summary>
    /// Neither value decides alone. IN_ROOM holds without a room but not at FightEnd; IN_LOBBY
    /// needs a room that has come as far as Loading; LOGINING stays false even with a fight going
    /// on. A null means that no room is created.
    /// </summary>
    [Theory]
    [InlineData(State.ENUM_CLIENT_STATE_IN_ROOM, null, true)]
    [InlineData(State.ENUM_CLIENT_STATE_IN_ROOM, RoomStatus.FightEnd, false)]
    [InlineData(State.ENUM_CLIENT_STATE_IN_LOBBY, null, false)]
    [InlineData(State.ENUM_CLIENT_STATE_IN_LOBBY, RoomStatus.Invalid, false)]
    [InlineData(State.ENUM_CLIENT_STATE_IN_LOBBY, RoomStatus.Loading, true)]
    [InlineData(State.ENUM_CLIENT_STATE_LOGINING, RoomStatus.Fighting, false)]
    public void Who_is_on_the_way_into_a_battle_counts_as_in_it(State state, RoomStatus? room, bool expected)
    {
        ApplicationStatus.ClientState = state;
        if (room is { } status)
            CreateEmptyRoom().SetStatus(status);

        Assert.Equal(expected, ApplicationStatus.InRoom());
    }

    [Fact]
    public void Scripts_hear_once_that_the_network_goes_and_comes()
    {
        var lost = Hear("Game.UI.NetWorkBroken", "TimeOut");
        var back = Hear("Game.Client.ApplicationState", "ReConnectLobbyServer");

        // As the expectations show, 0 makes the game see no network and 2 makes it see one again.
        DebugOption.DebugNetworkStatus = 0;
        Frame(3);
        Assert.Empty(lost); // before sign-in nobody watches

        ApplicationStatus.ClientState = State.ENUM_CLIENT_STATE_IN_LOBBY;
        // Three frames but one call: the change is reported, not the condition.
        Frame(3);
        Assert.Single(lost);
        Assert.Empty(back);

        DebugOption.DebugNetworkStatus = 2;
        Frame(3);
        Assert.Single(lost);
        Assert.Single(back);
    }

    [Fact]
    public void A_pause_reaches_the_scripts_once()
    {
        var calls = Hear("Game.Client.ApplicationState", "GamePauseStatusSendToServer", "OnApplicationPause");
        ApplicationStatus.ClientState = State.ENUM_CLIENT_STATE_IN_LOBBY;

        ApplicationStatus.OnApplicationPause(true);
        ApplicationStatus.OnApplicationPause(true);
        // The repeated pause adds nothing, so two entries stand here and the resume begins at
        // index 2.
        Assert.Equal(["GamePauseStatusSendToServer true", "OnApplicationPause true"], calls);

        ApplicationStatus.OnApplicationPause(false);
        Assert.Equal(["GamePauseStatusSendToServer false", "OnApplicationPause false"], calls[2..]);
    }

    [Fact]
    public void The_lobby_gets_a_numbered_sign_of_life_every_40_seconds()
    {
        using var lobby = new TestPeer();
        var told = Hear("Game.Network", "OnConnectLobbyServer");
        NetworkManager.Instance.ConnectLobbyServer("127.0.0.1", lobby.Port);
        // The script call marks the connection as made; the clock is moved on after that.
        FramesUntil(() => told.Count > 0);

        ApplicationStatus.ClientState = State.ENUM_CLIENT_STATE_IN_LOBBY;
        Frame(38, seconds: 1);
        // Returns at once, and is true as soon as a byte can be read.
        Assert.False(lobby.Socket.Poll(0, SelectMode.SelectRead));

        var received = new List<string>();
        for (var i = 0; i < 3; i++)
        {
            // 38 seconds have passed already, so the first round needs 3 more to reach 41.
            Frame(i == 0 ? 3 : 41, seconds: 1); // the clock is a float: 40 frames may be a hair less
            received.AddRange(lobby.Read());
        }

        NetworkManager.Instance.DisconnectLobbyServer();
        // Skips the six characters of "20050 " and takes the lowest byte of the count. If the
        // first message is "20050 07000000", the next two must carry 08 and 09.
        var first = Convert.FromHexString(received[0][6..])[0]; // the count goes on as long as the process
        Assert.Equal([$"20050 {first:X2}000000", $"20050 {first + 1:X2}000000", $"20050 {first + 2:X2}000000"], received);
    }
}
