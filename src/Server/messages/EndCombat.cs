namespace Meridel.Server;

/// <summary>The game lets the base of who is beaten fall.</summary>
internal enum EndStatus : short { Won = 1, LostOnPoints, Beaten, Draw }

/// <summary>The end, as one side sees it.</summary>
internal readonly record struct EndCombat(EndStatus Own, EndStatus Opponent)
{
    public const ushort Id = MsgRoomToClient.IdEndCombat;

    public Outcome Outcome => Own switch
    {
        EndStatus.Won => Outcome.Won,
        EndStatus.Draw => Outcome.Draw,
        _ => Outcome.Lost,
    };

    public void Write(ByteBuffer body)
    {
        body.WriteShort((short)Own);
        body.WriteShort((short)Opponent);
    }

    public static EndCombat Read(ByteBuffer body) => new((EndStatus)body.ReadShort(), (EndStatus)body.ReadShort());
}
