/*
 * Packs a batch of buff statuses into a byte buffer and unpacks it again. The body is a two-byte
 * count followed by entries of fixed size, which Entry writes and reads itself. No field is
 * tagged, so a change of order or width in Write needs the same change in Read, or all later
 * values shift.
 */
namespace Meridel;

/// <summary>Statuses that the other client must show as well. A server may pass the body on as it is.</summary>
internal readonly record struct BuffReport(BuffReport.Entry[] Entries)
{
    public const ushort Id = MsgClientToRoom.IdSyncBuffStatus;

    public readonly record struct Entry(
        byte AttackerPlayer, short Attacker, byte Player, short Unit,
        int Buff, byte StatusType, float Seconds, float Value, short EffectType)
    {
        /// <summary>
        /// 1 + 2 + 1 + 2 + 4 + 1 + 4 + 4 + 2, in the order of Write.
        /// </summary>
        public const int Size = 21; // bytes

        public void Write(ByteBuffer body)
        {
            body.WriteByte(AttackerPlayer);
            body.WriteShort(Attacker);
            body.WriteByte(Player);
            body.WriteShort(Unit);
            body.WriteInt(Buff);
            body.WriteByte(StatusType);
            body.WriteFloat(Seconds);
            body.WriteFloat(Value);
            body.WriteShort(EffectType);
        }

        public static Entry Read(ByteBuffer body) => new(
            body.ReadByte(), body.ReadShort(), body.ReadByte(), body.ReadShort(),
            body.ReadInt(), body.ReadByte(), body.ReadFloat(), body.ReadFloat(), body.ReadShort());
    }

    public void Write(ByteBuffer body)
    {
        body.WriteShort((short)Entries.Length);
        foreach (var entry in Entries)
            entry.Write(body);
    }

    public static BuffReport Read(ByteBuffer body)
    {
        // The count passes CheckCount, together with the entry size, before it sizes the array.
        var entries = new Entry[body.CheckCount(body.ReadShort(), Entry.Size)];
        foreach (ref var entry in entries.AsSpan())
            entry = Entry.Read(body);

        return new BuffReport(entries);
    }
}
