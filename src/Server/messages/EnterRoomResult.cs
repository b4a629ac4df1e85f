/*
 * Answers an entering game with one byte, the value's position in Admission: New is 0, Rejoined 1,
 * Refused 2, so their order matters.
 */
namespace Meridel.Server;

internal enum Admission : byte { New, Rejoined, Refused }

/// <summary>Whether the battle server lets the player in.</summary>
internal readonly record struct EnterRoomResult(Admission Result)
{
    public const ushort Id = MsgRoomToClient.IdEnterRoomResult;

    public void Write(ByteBuffer body)
    {
        body.WriteByte((byte)Result);
    }

    public static EnterRoomResult Read(ByteBuffer body) => new((Admission)body.ReadByte());
}
