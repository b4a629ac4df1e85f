namespace Meridel;

// Messages in the log, by the names that the scripts give them. No text is made for a line that nobody reads.
public sealed partial class NetworkManager
{
    private readonly Dictionary<ushort, string> _idStrings = [];

    /// <param name="table">The direction, such as "LobbyToClient".</param>
    public string getIDString(string table, ushort msgId)
    {
        if (!_idStrings.TryGetValue(msgId, out var name))
            _idStrings[msgId] = name = mScript?.Get("ID_" + table, msgId) ?? "";

        return name;
    }

    private void LogReceived(ConnectionContex session, ushort msgId)
    {
        // How a battle ends is worth a line even when logging is off.
        if (IsLogged(msgId, out var type) || msgId is MsgLobbyToClient.IdStageEnd or MsgLobbyToClient.IdCanelCombatApply)
            Repo.Log(type, $"Receive {session.Server}:{getIDString(session.Server + "ToClient", msgId)}");
    }

    private void LogSent(ConnectionContex session, ushort msgId, bool needsReply)
    {
        if (IsLogged(msgId, out var type))
            Repo.Log(
                type,
                $"Send -> {session.Server}:{getIDString("ClientTo" + session.Server, msgId)}{(needsReply ? " wait=true" : "")}");
    }

    private static bool IsLogged(ushort msgId, out ELogType type)
    {
        type = msgId switch
        {
            MsgRoomToClient.IdKeyFrameData => ELogType.NULL,
            MsgRoomToClient.IdEnterRoomResult or MsgRoomToClient.IdLoadScene
                or MsgRoomToClient.IdStartCombat or MsgRoomToClient.IdEndCombat
                or MsgLobbyToClient.IdStageEnd or MsgLobbyToClient.IdCanelCombatApply
                or MsgClientToLobby.IdApplyCombat or MsgClientToLobby.IdCancelApply => ELogType.NetEvent,
            MsgClientToRoom.IdUpdateUnitInfo or MsgClientToRoom.IdSyncUnitDamage => ELogType.NetDetail,
            _ => ELogType.NetMsg,
        };
        return type != ELogType.NULL && Repo.IsLog && Repo.IsSwitchOn(type);
    }
}
