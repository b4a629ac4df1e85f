/*
 * Gathers statuses in one static list and sends them as a single message. AddStatusInfo fills a
 * pooled item for each, SendSyncBuff writes them all into a reused buffer, and clear hands them
 * back. The list owns its items until then, so nobody may keep one after a send.
 */
namespace Meridel;

/// <summary>Statuses that must be the same on both clients wait here for the room's next report.</summary>
public static class SyncBuffStatus
{
    private static readonly List<SyncBuffItem> m_buffList = [];
    private static readonly ByteBuffer mSendSyncData = ByteBuffer.CreateBigByteBuffer();

    public static List<SyncBuffItem> AttackList => m_buffList;

    /// <param name="agent">Who has got the status.</param>
    public static void AddStatusInfo(Agent agent, int statusType, byte releaserPlayerId, int releaserUnitId, int buffId,
        float statusTime, float statusValue, int effectType)
    {
        // Checked before the cast to byte, which would turn -1 into 255.
        if (statusType < 0 || agent.IsForUseSkill || agent.Player is not { } player)
            return;

        var item = NewObjectPoolManager.Instance.SyncBuffItemPool.GetObject();
        item.Take(new BuffReport.Entry(releaserPlayerId, (short)releaserUnitId, (byte)player.PlayerId, (short)agent.UnitId,
            buffId, (byte)statusType, statusTime, statusValue, (short)effectType));
        m_buffList.Add(item);
    }

    public static void SendSyncBuff()
    {
        // During playback nothing is sent, and waiting items stay listed until clear.
        if (RecPlay.Instance.IsPlaying || m_buffList.Count == 0)
            return;

        mSendSyncData.clear();
        // The count leads, so three statuses go out as 3 and then three entries.
        mSendSyncData.WriteShort((short)m_buffList.Count);
        foreach (var item in m_buffList)
            item.Serialize(mSendSyncData, storing: true);

        NetworkManager.Instance.SendMsg(BuffReport.Id, mSendSyncData);
        clear();
    }

    public static void clear()
    {
        foreach (var item in m_buffList)
            NewObjectPoolManager.Instance.SyncBuffItemPool.ReturnObject(item);

        m_buffList.Clear();
    }
}
