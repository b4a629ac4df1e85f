namespace Meridel;

/// <summary>Where battles of others can be fetched, how often to look, and which version they have.</summary>
internal readonly record struct NotifyCombatDataConfig(string Address, int Seconds, ushort MainVersion, ushort SubVersion)
{
    public const ushort Id = MsgLobbyToClient.IdNotifyCombatDataConfig;

    public void Write(ByteBuffer body)
    {
        body.WriteString(Address);
        body.WriteInt(Seconds);
        body.WriteUShort(MainVersion);
        body.WriteUShort(SubVersion);
    }

    public static NotifyCombatDataConfig Read(ByteBuffer body) =>
        new(body.ReadString(), body.ReadInt(), body.ReadUShort(), body.ReadUShort());
}
