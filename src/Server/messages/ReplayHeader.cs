namespace Meridel.Server;

/// <summary>What a list shows of a replay, as the side sees it that it was made for.</summary>
/// <param name="Time">Of the end, in seconds since 1970.</param>
/// <param name="Names">That side's first. The computer's is empty.</param>
internal readonly record struct ReplayHeader(long Time, int Stage, Outcome Outcome, string[] Names)
{
    public const ushort Id = MsgRoomToClient.IdReplayHeaderData;

    public void Write(ByteBuffer body)
    {
        body.Write(ReplayFile.Mark);
        body.WriteInt64(Time);
        body.WriteInt(Stage);
        body.WriteByte((byte)Outcome);
        body.WriteList(Names, body.WriteString);
        body.WriteUShort(ReplayShelf.MainVersion);
    }
}
