namespace Meridel;

// Requests to the lobby that need an answer. While one is missing the player sees a sign of trouble, and after a new
// connection it is sent again.
public sealed partial class NetworkManager
{
    private const float LongAnswer = 2, LostAnswer = 10; // seconds

    private readonly Dictionary<ushort, bool> _idNeedReplay = [];
    private readonly Dictionary<int, bool> _idNeedReq = [];

    private Dictionary<ushort, ByteBuffer> m_lobbyMsgIdDic = []; // the last copy of each request without an answer
    private bool _isLobbyReady; // this connection has brought the player's data
    private float mLastSendLobbyTime; // of a request without an answer, real time; 0 = none
    private bool m_bNetStatusShow, m_bNetDialogShow;

    public bool isNeedReplyMsg(ushort msgId)
    {
        if (!_idNeedReplay.TryGetValue(msgId, out var answer))
            _idNeedReplay[msgId] = answer = ClientToLobby?.GetBool("IsNeedReply", msgId) ?? false;

        return answer;
    }

    public bool isNeedBrokenReqMsg(int msgId)
    {
        if (!_idNeedReq.TryGetValue(msgId, out var answer))
            _idNeedReq[msgId] = answer = ClientToLobby?.GetBool("IsNeedBrokenReqMsg", msgId) ?? false;

        return answer;
    }

    /// <summary>Another player has signed in: what the lobby has not answered to the one before is not sent again.</summary>
    public void ForgetRequests()
    {
        foreach (var body in m_lobbyMsgIdDic.Values)
            ByteBuffer.DeleteByteBuffer(body);

        m_lobbyMsgIdDic.Clear();
    }

    private void KeepRequest(ushort msgId, ByteBuffer? rawData)
    {
        // Without a way to the lobby the player hears of it at once.
        var isOnWay = LobbyConnection.IsConnected || LobbyConnection.IsConnecting;
        mLastSendLobbyTime = isOnWay ? Clock.RealNow : Math.Max(1, Clock.RealNow - LostAnswer);

        if (m_lobbyMsgIdDic.Remove(msgId, out var older))
            ByteBuffer.DeleteByteBuffer(older);

        m_lobbyMsgIdDic[msgId] = ByteBuffer.CreateByteBuffer(rawData);
    }

    // Any message of the lobby counts as the answer to all that was sent before. Only those that bring the player's data
    // after a new connection do not: what was lost with the old one goes out again at their end.
    private void OnLobbyAnswer(ushort msgId)
    {
        mLastSendLobbyTime = 0;
        var isDataEnd = msgId == MsgLobbyToClient.IdInitClientDataEnd;
        if (!isDataEnd && !_isLobbyReady)
            return;

        _isLobbyReady = true;
        if (m_lobbyMsgIdDic.Count == 0)
            return;

        var requests = m_lobbyMsgIdDic;
        m_lobbyMsgIdDic = [];
        foreach (var (id, body) in requests)
        {
            if (isDataEnd)
                SendMsg(id, body);

            ByteBuffer.DeleteByteBuffer(body);
        }
    }

    private void ForgetAnswer()
    {
        mLastSendLobbyTime = 0;
        m_bNetStatusShow = m_bNetDialogShow = false;
    }

    private void WatchLobby()
    {
        if (!ApplicationStatus.NotInRoom())
            return;

        if (mLastSendLobbyTime <= 0)
        {
            if (m_bNetStatusShow || m_bNetDialogShow)
                NetWorkBroken?.Action("TimeResume");

            m_bNetStatusShow = m_bNetDialogShow = false;
            return;
        }

        var waited = Clock.RealNow - mLastSendLobbyTime;
        if (m_bNetStatusShow && waited >= LostAnswer)
        {
            m_bNetStatusShow = false;
            m_bNetDialogShow = true;
            NetWorkBroken?.Action("TimeOut");
        }
        else if (!m_bNetStatusShow && !m_bNetDialogShow && waited >= LongAnswer)
        {
            m_bNetStatusShow = true;
            NetWorkBroken?.Action("DisplayNetStatus");
        }
    }
}
