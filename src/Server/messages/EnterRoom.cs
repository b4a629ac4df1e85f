namespace Meridel.Server;

/// <summary>The first message to the battle server.</summary>
/// <param name="HasRoom">The game is still in the battle, and has only lost its connection.</param>
/// <param name="LastKeyFrame">-1 when it has had none.</param>
internal readonly record struct EnterRoom(long Room, int PlayerId, string Token, bool HasRoom, short LastKeyFrame, int[] Skins)
{
    public const ushort Id = MsgClientToRoom.IdEnterRoom;

    public void Write(ByteBuffer body)
    {
        body.WriteInt64(Room);
        body.WriteInt(PlayerId);
        body.WriteLongString(Token);
        body.WriteBoolean(HasRoom);
        body.WriteShort(LastKeyFrame);
        body.WriteList(Skins, body.WriteInt);
    }

    public static EnterRoom Read(ByteBuffer body) => new(
        body.ReadInt64(), body.ReadInt(), body.ReadLongString(), body.ReadBoolean(), body.ReadShort(),
        body.ReadList(_ => body.ReadInt()));
}
