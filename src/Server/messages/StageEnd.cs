namespace Meridel.Server;

internal enum Outcome : byte { Won = 1, Lost, Draw }

/// <summary>
/// How a battle has ended, and what it has brought. The experience counts from the beginning of the level. It is told until
/// the answer <see cref="StageEndSeen"/> comes.
/// </summary>
internal readonly record struct StageEnd(Outcome Outcome, int Gained, byte Level, long Experience, long Room)
{
    public const ushort Id = MsgLobbyToClient.IdStageEnd;

    public void Write(ByteBuffer body)
    {
        body.WriteByte((byte)Outcome);
        body.WriteInt(Gained);
        body.WriteByte(Level);
        body.WriteInt64(Experience);
        body.WriteInt64(Room);
    }

    public static StageEnd Read(ByteBuffer body) => new(
        (Outcome)body.ReadByte(), body.ReadInt(), body.ReadByte(), body.ReadInt64(), body.ReadInt64());
}
