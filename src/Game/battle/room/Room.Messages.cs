namespace Meridel;

// What the room asks of the servers and tells them.
public sealed partial class Room
{
    private const float UnitReportsPerSecond = 0.5f;
    private const int AnyStage = -1;

    private readonly FrameLimiter mSendUnitInfoLimiter = new(UnitReportsPerSecond);
    private readonly ByteBuffer mSendUnitInfo = ByteBuffer.CreateBigByteBuffer();

    /// <summary>From the server; it gets it back with every unit report.</summary>
    public ushort UpdateUnitCheckCode { get; set; }

    public static void EnterRoom(int stageId, byte stageType, string cardGroupName)
    {
        if (Current is null)
            ApplyFor(stageType, stageId, cardGroupName);
    }

    public static void EnterRoomByType(byte stageType, string cardGroupName)
    {
        if (Current is null)
            ApplyFor(stageType, AnyStage, cardGroupName);
        else
            Repo.LogError("current != null");
    }

    public static void CancelEnterRoom() => NetworkManager.Instance.SendMsg(MsgClientToLobby.IdCancelApply);

    /// <summary>Gives up. The battle goes on until the server ends it.</summary>
    public static void LeaveRoom()
    {
        Current?.ReportBeforeEnd();
        NetworkManager.Instance.SendMsg(MsgClientToRoom.IdGiveUpCombat);
    }

    public void SendUpdateUnitInfo()
    {
        mSendUnitInfo.clear();
        if (RecPlay.Instance.IsPlaying || !IsFighting || LocalPlayer is not { } local)
            return;

        UnitReport.WriteHead(mSendUnitInfo, UpdateUnitCheckCode, local.FrontLinePosition, mFrameCount, mPlayers.Count);
        for (var id = 0; id < mPlayers.Count; id++)
        {
            mSendUnitInfo.WriteByte((byte)id);
            if (!mPlayers[id].TakeSendData(mSendUnitInfo))
                return;
        }

        NetworkManager.Instance.SendMsg(UnitReport.Id, mSendUnitInfo);
    }

    /// <summary>Without it a replay would end as things stood up to two seconds before. In lockstep it fights them again.</summary>
    internal void ReportBeforeEnd()
    {
        if (!IsLockstep)
            SendUpdateUnitInfo();
    }

    /// <summary>A status that the other client has reported. Its unit may be gone here.</summary>
    public void AddBuffStatusFromServer(UBuffStatusSyncData uSyncBuffData)
    {
        var status = uSyncBuffData;
        if (Current?.GetUnit(status.m_BeAttackPlayerId, status.m_BeAttackUnitid)?.Agent is not { } agent)
            return;

        agent.AttributeEffect.StatusManager.AddStatus(
            (StatusType)status.m_StatusType, status.m_uAttackPlayerId, status.m_attackUnitid, status.m_BuffId,
            status.m_StatusTime, status.m_StatusValue, (EffectType)status.m_EffectType, bIsFromServer: true);
    }

    private static void ApplyFor(byte stageType, int stageId, string deck)
    {
        var country = ResourceCountryIsoCodeManager.Instance.CurrentCountryCode.ToLowerInvariant();
        RoomMessages.Send(ApplyCombat.Id, new ApplyCombat(stageType, stageId, deck, country));
    }
}
