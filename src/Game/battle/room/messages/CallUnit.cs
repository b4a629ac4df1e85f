namespace Meridel;

/// <summary>A unit summons others. The state is the skill's row of "stateeffect"; the yaw is in degrees.</summary>
internal readonly record struct CallUnit(int Player, int Unit, int SubSkill, int State, float X, float Z, float Yaw)
    : IRoomMessage
{
    public const ushort Id = MsgClientToRoom.IdCallUnit;

    public void Send() => RoomMessages.Send(Id, this);

    public void Write(ByteBuffer body)
    {
        body.WriteInt(Player);
        body.WriteInt(Unit);
        body.WriteInt(SubSkill);
        body.WriteInt(State);
        body.WriteFloat(X);
        body.WriteFloat(Z);
        body.WriteFloat(Yaw);
    }

    public static CallUnit Read(ByteBuffer body) =>
        new(body.ReadInt(), body.ReadInt(), body.ReadInt(), body.ReadInt(), body.ReadFloat(), body.ReadFloat(), body.ReadFloat());
}
