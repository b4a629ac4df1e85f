/*
 * Sends each message through the session whose id range holds its id. The shorter overloads and
 * Send, which serves scripts, end in the SendMsg with a version. That one also keeps a copy of
 * certain lobby requests, so that they can be repeated after a new connection. While a replay
 * plays, nothing is sent.
 */
namespace Meridel;

public sealed partial class NetworkManager
{
    public static bool IsClientToLoginMsg(ushort msgId) => msgId is >= MsgClientToLogin.IdBegin and < MsgClientToLogin.IdEnd;
    public static bool IsClientToLobbyMsg(ushort msgId) => msgId is >= MsgClientToLobby.IdBegin and < MsgClientToLobby.IdEnd;
    public static bool IsClientToRoomMsg(ushort msgId) => msgId is >= MsgClientToRoom.IdBegin and < MsgClientToRoom.IdEnd;

    public void SendMsg(ushort msgId) => SendMsg(msgId, null, 0);

    public void SendMsg(ushort msgId, ByteBuffer? rawData) => SendMsg(msgId, rawData, 0);

    /// <summary>The id names the server. The body is copied and stays the caller's.</summary>
    public void SendMsg(ushort msgId, ByteBuffer? rawData, ushort msgVersion)
    {
        if (RecPlay.Instance.IsPlaying)
            return;

        mWaitScript?.Action("AddSendMessageID", msgId);
        rawData?.Offset(0);
        if (SessionFor(msgId) is not { } session)
        {
            Repo.LogErrorFormat("Send invalid msgId, id={0}", msgId);
            return;
        }

        var isRequest = session == mLobbySession;
        var needsReply = isRequest && isNeedReplyMsg(msgId);
        LogSent(session, msgId, needsReply);
        session.mConnection.Send(msgId, rawData, msgVersion, session.mMaxSendQueue);
        // Kept whether or not the lobby is connected; KeepRequest holds one copy for each id, the
        // latest.
        if (needsReply || isRequest && isNeedBrokenReqMsg(msgId))
            KeepRequest(msgId, rawData);
    }

    /// <summary>A message of scripts, with its id in front, which is taken off.</summary>
    public void Send(ByteBuffer rawData)
    {
        if (RecPlay.Instance.IsPlaying || rawData.Length < 2)
            return;

        rawData.Postion = 0;
        var msgId = rawData.ReadUShort();
        // Changes the caller's buffer: 6 bytes become a 4-byte body. Sending the same buffer again
        // would read the first two body bytes as an id.
        rawData.Data.RemoveRange(0, 2);
        SendMsg(msgId, rawData);
    }

    private ConnectionContex? SessionFor(ushort msgId)
    {
        if (IsClientToRoomMsg(msgId))
            return mRoomSession;

        if (IsClientToLobbyMsg(msgId))
            return mLobbySession;

        return IsClientToLoginMsg(msgId) ? mLoginSession : null;
    }
}
