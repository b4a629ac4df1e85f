namespace Meridel;

/// <summary>
/// The connections to the three servers. Every message that comes in goes to the scripts; every message that goes out
/// finds its server by its id. Main thread only.
/// </summary>
public sealed partial class NetworkManager
{
    private readonly ConnectionContex mLoginSession = new("Login") { ReplacesOld = true };
    private readonly ConnectionContex mLobbySession = new("Lobby");
    private readonly ConnectionContex mRoomSession = new("Room");
    private readonly ConnectionContex[] _sessions;

    private LuaScript? mScript, mWaitScript, NetWorkBroken, ClientToLobby;

    private NetworkManager() => _sessions = [mLoginSession, mLobbySession, mRoomSession];

    public static NetworkManager Instance { get; } = new();

    public void Startup()
    {
        Repo.Log(ELogType.Init, "Startup network manager.");
        mScript = LuaScript.Acquire("Game.Network");
        mWaitScript = LuaScript.Acquire("Game.UI.Data.NetworkWaitData");
        NetWorkBroken = LuaScript.Acquire("Game.UI.NetWorkBroken");
        ClientToLobby = LuaScript.Acquire("Game.Network.Protocol.ClientToLobby");
        Game.Instance!.Node.Add<NetworkFlush>();
        mScript?.Action("OnStartup");
    }

    /// <summary>Every fixed step.</summary>
    public void Update()
    {
        CheckConnect();
        ProcessPacket(mLoginSession);
        ProcessPacket(mRoomSession);
        ProcessPacket(mLobbySession);
    }

    public void Shutdown()
    {
        Repo.Log(ELogType.Init, "Shutdown network manager.");
        foreach (var session in _sessions)
            session.Release();

        mScript = mWaitScript = NetWorkBroken = ClientToLobby = null;
    }

    // After every frame: what its steps have sent leaves together.
    private sealed class NetworkFlush : Component, IAfterFrame
    {
        public void AfterFrame()
        {
            foreach (var session in Instance._sessions)
                session.mConnection.Flush();
        }
    }
}
