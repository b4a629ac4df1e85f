namespace Meridel.Server;

internal enum Outcome : byte { Won = 1, Lost, Draw }

/// <summary>What a battle has brought. The experience counts from the beginning of the level.</summary>
internal readonly record struct StageEnd(Outcome Outcome, int Gained, byte Level, long Experience)
{
    public const ushort Id = MsgLobbyToClient.IdStageEnd;

    public void Write(ByteBuffer body)
    {
        body.WriteByte((byte)Outcome);
        body.WriteInt(Gained);
        body.WriteByte(Level);
        body.WriteInt64(Experience);
    }

    public static StageEnd Read(ByteBuffer body) => new(
        (Outcome)body.ReadByte(), body.ReadInt(), body.ReadByte(), body.ReadInt64());
}
