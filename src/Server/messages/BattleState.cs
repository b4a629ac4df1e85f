/*
 * Carries a snapshot of a battle as plain bytes: status, frame, seconds, then one entry for each
 * army with its units. Read takes the fields in the order in which Write puts them, so the two
 * change together.
 */
namespace Meridel.Server;

/// <summary>Where the battle stands and which units live, for a game that has missed something.</summary>
internal readonly record struct BattleState(RoomStatus Status, int Frame, ushort Seconds, BattleState.Army[] Armies)
{
    public const ushort Id = MsgRoomToClient.IdNotifySyncServerData;

    public readonly record struct Army(byte Player, UnitFacts[] Units)
    {
        public void Write(ByteBuffer body)
        {
            body.WriteByte(Player);
            body.WriteList(Units, item => item.Write(body));
        }

        public static Army Read(ByteBuffer body) => new(body.ReadByte(), body.ReadList(UnitFacts.Read));
    }

    public void Write(ByteBuffer body)
    {
        body.WriteByte((byte)Status);
        body.WriteInt(Frame);
        body.WriteUShort(Seconds);
        body.WriteList(Armies, item => item.Write(body));
    }

    /// <summary>
    /// Arguments are evaluated from left to right, so their order here is the order of the bytes.
    /// </summary>
    public static BattleState Read(ByteBuffer body) => new(
        (RoomStatus)body.ReadByte(), body.ReadInt(), body.ReadUShort(), body.ReadList(Army.Read));
}
