/*
 * Keeps the client state and derives from it whether the player is in a room and whether the
 * network is watched. ApplicationStartUp sets the first values, and StartUp fetches the two
 * scripts that carry out the reactions. From the lobby state on, Update watches the network and
 * sends pings in each fixed step. OnApplicationPause tells the scripts about a pause and its end,
 * and asks for the room connection again on return.
 */
namespace Meridel;

/// <summary>Where the player is.</summary>
public enum ENUM_CLIENT_STATE
{
    ENUM_CLIENT_STATE_UPDATE_SRC,
    ENUM_CLIENT_STATE_LOGINING,
    ENUM_CLIENT_STATE_IN_LOBBY,
    ENUM_CLIENT_STATE_IN_ROOM,
}

/// <summary>Where the player is, and what that means for the program: pauses, the network, signs of life.</summary>
public static partial class ApplicationStatus
{
    private static ENUM_CLIENT_STATE _clientState;
    private static bool _isGamePause;
    private static LuaScript? _script, NetWorkBroken;

    public static ENUM_CLIENT_STATE ClientState
    {
        get => _clientState;
        set
        {
            if (Repo.IsLog)
                Repo.Log(ELogType.NetEvent, $"ClientState={value}");

            _clientState = value;
        }
    }

    public static bool IsAppPause => _isGamePause;

    /// <summary>In a battle, or on the way into one.</summary>
    public static bool InRoom() => _clientState switch
    {
        ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_IN_ROOM => Room.Current is not { IsEnd: true },
        ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_IN_LOBBY =>
            Room.Current?.GetStatus() is >= RoomStatus.Connecting and <= RoomStatus.Fighting,
        _ => false,
    };

    public static bool NotInRoom() => !InRoom();

    /// <summary>
    /// Relies on the order of the enum: the states for updating and logging in must stay below the
    /// lobby.
    /// </summary>
    private static bool IsSignedIn => _clientState >= ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_IN_LOBBY;

    internal static void ApplicationStartUp()
    {
        App.FrameRate = 30;
        _isGamePause = false;
        NetSmoothValue = 0;
        StartUp();
        ClientState = ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_UPDATE_SRC;
        if (App.Platform is Platform.Android or Platform.Ios)
            App.KeepAwake = App.RunInBackground = true;

        // Both sides start from the present network, so HasChanged reports nothing until the kind
        // really differs.
        mLobbyNetStatus = mRoomNetStatus = App.Network;
    }

    /// <summary>Takes its scripts, now or as soon as there are any.</summary>
    internal static void StartUp()
    {
        // Removing the handler first keeps it registered once at most, however often this runs
        // before the scripts are ready.
        LuaScript.onLuaInit -= StartUp;
        if (!LuaScript.inited)
        {
            LuaScript.onLuaInit += StartUp;
            return;
        }

        _script ??= LuaScript.Acquire("Game.Client.ApplicationState");
        NetWorkBroken ??= LuaScript.Acquire("Game.UI.NetWorkBroken");
    }

    /// <summary>Every fixed step.</summary>
    internal static void Update()
    {
        if (!IsSignedIn)
            return;

        WatchNetwork();
        if (NeedPing)
            ping();
    }

    public static void OnApplicationPause(bool isPause)
    {
        if (isPause == _isGamePause)
            return;

        // Recorded even before sign-in, so IsAppPause is right although the scripts are not told.
        _isGamePause = isPause;
        if (!IsSignedIn)
            return;

        NeedPing = true;
        // Must follow NeedPing, whose setter stamps the present time. With the start moved back to
        // 1, a clock at 100 gives 99 seconds, more than the period of 40, so the next ping call
        // sends at once.
        fPingStartTime = LongAgo;
        GamePauseStatusSendToServer();
        OnAppPause();
        if (!isPause)
            ReconnentRoomServer();
    }

    public static void OnApplicationFocus(bool isFocus) { }

    public static void GamePauseStatusSendToServer() => _script?.Action("GamePauseStatusSendToServer", _isGamePause);

    public static void OnAppPause() => _script?.Action("OnApplicationPause", _isGamePause);
}
