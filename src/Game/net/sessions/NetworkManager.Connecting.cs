/*
 * Turns requests for the login, lobby and room servers into connection attempts, and their results
 * into script calls. A request goes to its session, which looks up the host and holds the address.
 * CheckConnect, which Update runs before it processes packets, then collects outcomes, collects
 * losses, starts waiting attempts and lets WatchLobby judge overdue answers, in that order.
 */
namespace Meridel;

// Scripts ask for connections here, and hear of every success, failure and loss once, on the step after it.
public sealed partial class NetworkManager
{
    public Connection LoginConnection => mLoginSession.mConnection;
    public Connection LobbyConnection => mLobbySession.mConnection;
    public Connection RoomConnection => mRoomSession.mConnection;

    public float LoginConnectInterval { get => mLoginSession.mConnectInterval; set => mLoginSession.mConnectInterval = value; }
    public float LobbyConnectInterval { get => mLobbySession.mConnectInterval; set => mLobbySession.mConnectInterval = value; }
    public float RoomConnectInterval { get => mRoomSession.mConnectInterval; set => mRoomSession.mConnectInterval = value; }

    public int LoginMaxSendQueue { get => mLoginSession.mMaxSendQueue; set => mLoginSession.mMaxSendQueue = value; }
    public int LobbyMaxSendQueue { get => mLobbySession.mMaxSendQueue; set => mLobbySession.mMaxSendQueue = value; }
    public int RoomMaxSendQueue { get => mRoomSession.mMaxSendQueue; set => mRoomSession.mMaxSendQueue = value; }

    public bool IsLobbyConnecting => mLobbySession.IsConnecting;
    public bool IsRoomConnecting => mRoomSession.IsConnecting;
    /// <summary>
    /// Idle means not connected and with no lookup, waiting address or attempt under way, so asking
    /// again does not replace a pending request.
    /// </summary>
    public bool IsCanReConnectLobbyServer => mLobbySession.IsIdle;
    public bool IsCanReConnectRoomServer => mRoomSession.IsIdle;

    public bool IsLoginServerConnected() => LoginConnection.IsConnected;
    public bool IsLobbyServerConnected() => LobbyConnection.IsConnected;
    public bool IsRoomServerConnected() => RoomConnection.IsConnected;

    public void ConnectLoginServer(string host, int port)
    {
        LogRequest(mLoginSession, host, port);
        if (ApplicationStatus.ApllicationIsLink())
        {
            mLoginSession.Connect(host, port);
            return;
        }

        // No lookup begins here, and the scripts hear of the failure inside this very call instead
        // of from CheckConnect.
        LogEvent($"DisconnectLoginServer to LoginServer, ip : {host}, port : {port}");
        Tell(mLoginSession.OnConnectFailed);
    }

    public void ConnectLobbyServer(string host, int port) => Connect(mLobbySession, host, port);

    public void ConnectRoomServer(string host, int port) => Connect(mRoomSession, host, port);

    public void DisconnectLoginServer() => mLoginSession.Disconnect();

    public void DisconnectLobbyServer()
    {
        if (IsLobbyServerConnected())
            Repo.LogWarning(ELogType.NetEvent, "DisconnectLobbyServer");

        mLobbySession.Disconnect();
        // Stops the wait for an answer, so WatchLobby raises no alarm over a connection closed on
        // purpose. Requests already kept stay, and go out again after the next connection.
        ForgetAnswer();
    }

    public void DisconnectRoomServer() => mRoomSession.Disconnect();

    private static void Connect(ConnectionContex session, string host, int port)
    {
        LogRequest(session, host, port);
        session.Connect(host, port);
    }

    private static void LogRequest(ConnectionContex session, string host, int port) =>
        LogEvent($"Request connect to {session.Server}Server, ip : {host}, port : {port}");

    private void CheckConnect()
    {
        foreach (var session in _sessions)
        {
            if (session.TakeOutcome() is not { } isConnected)
                continue;

            // Runs before the scripts are told, so their handler already finds the login
            // connection given up and the lobby state reset.
            if (isConnected && session == mLobbySession)
                OnLobbyConnected();

            if (isConnected && session == mRoomSession)
                Room.Current?.OnServerReached();

            Tell(isConnected ? session.OnConnect : session.OnConnectFailed);
        }

        foreach (var session in _sessions)
        {
            if (!session.TakeLoss())
                continue;

            if (session == mRoomSession)
                Room.Current?.Pause();

            Tell(session.OnDisConnect);
        }

        // Comes after the losses because TryConnect refuses while a session still counts as
        // connected. A script that asks again from its loss event with a numeric address can get
        // its attempt in this same step, if mConnectInterval has passed since the last one.
        foreach (var session in _sessions)
            session.TryConnect();

        WatchLobby();
    }

    private void OnLobbyConnected()
    {
        DisconnectLoginServer();
        ApplicationStatus.NeedPing = true;
        Client.Instance.Rights = 0; // the lobby tells them anew
        // Until IdInitClientDataEnd arrives, other lobby messages then leave the kept requests
        // alone.
        _isLobbyReady = false;
    }

    /// <summary>
    /// Before Startup and after Shutdown there is no script, and the event is dropped.
    /// </summary>
    private void Tell(string function) => mScript?.Action(function);

    private static void LogEvent(string line) => Repo.Log(ELogType.NetEvent, line);
}
