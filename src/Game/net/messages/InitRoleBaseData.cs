namespace Meridel;

/// <summary>Who the player is. The experience counts from the beginning of the level.</summary>
internal readonly record struct InitRoleBaseData(string Name, byte Level, long Experience)
{
    public const ushort Id = MsgLobbyToClient.IdInitRoleBaseData;

    public void Write(ByteBuffer body)
    {
        body.WriteString(Name);
        body.WriteByte(Level);
        body.WriteInt64(Experience);
    }

    public static InitRoleBaseData Read(ByteBuffer body) => new(body.ReadString(), body.ReadByte(), body.ReadInt64());
}
