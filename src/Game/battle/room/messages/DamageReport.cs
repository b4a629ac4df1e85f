/*
 * Packs a batch of hits into a byte buffer and restores it. One count byte comes first, then Hit
 * records of 19 bytes back to back. Both directions rely on the same field order and widths, for
 * the bytes carry no marks.
 */
namespace Meridel;

/// <summary>Hits that one unit has taken or dealt since its last report.</summary>
internal readonly record struct DamageReport(DamageReport.Hit[] Hits)
{
    public const ushort Id = MsgClientToRoom.IdSyncUnitDamage;

    /// <summary>The change of hit points is below 0 for damage.</summary>
    public readonly record struct Hit(
        int KeyFrame, byte Player, short Unit, float Change, short Attacker, int DamageId, byte AttackerPlayer, bool BySkill)
    {
        /// <summary>
        /// 4 + 1 + 2 + 4 + 2 + 4 + 1 + 1; CheckCount gets it, so it must change with the fields.
        /// </summary>
        public const int Size = 19; // bytes

        public void Write(ByteBuffer body)
        {
            body.WriteInt(KeyFrame);
            body.WriteByte(Player);
            body.WriteShort(Unit);
            body.WriteFloat(Change);
            body.WriteShort(Attacker);
            body.WriteInt(DamageId);
            body.WriteByte(AttackerPlayer);
            body.WriteBoolean(BySkill);
        }

        public static Hit Read(ByteBuffer body) => new(
            body.ReadInt(), body.ReadByte(), body.ReadShort(), body.ReadFloat(),
            body.ReadShort(), body.ReadInt(), body.ReadByte(), body.ReadBoolean());
    }

    public void Write(ByteBuffer body)
    {
        // One byte counts up to 255, unlike the two-byte count in BuffReport.
        body.WriteByte((byte)Hits.Length);
        foreach (var hit in Hits)
            hit.Write(body);
    }

    public static DamageReport Read(ByteBuffer body)
    {
        var hits = new Hit[body.CheckCount(body.ReadByte(), Hit.Size)];
        // By reference, so each record lands in the array itself.
        foreach (ref var hit in hits.AsSpan())
            hit = Hit.Read(body);

        return new DamageReport(hits);
    }
}
