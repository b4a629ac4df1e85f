namespace Meridel.Server;

/// <summary>The game counts on by itself from that frame.</summary>
internal readonly record struct EnergyUpdate(byte Player, float Energy, ushort Frame, float PerSecond)
{
    public const ushort Id = MsgRoomToClient.IdUpdateEnergyData;

    /// <summary>As the frame: it never comes, so the energy stays full.</summary>
    public const ushort Never = ushort.MaxValue;

    public void Write(ByteBuffer body)
    {
        body.WriteByte(Player);
        body.WriteFloat(Energy);
        body.WriteUShort(Frame);
        body.WriteFloat(PerSecond);
    }

    public static EnergyUpdate Read(ByteBuffer body) => new(
        body.ReadByte(), body.ReadFloat(), body.ReadUShort(), body.ReadFloat());
}
