namespace Meridel;

/// <summary>A unit has died here. Hits counts what it took in its life, modulo 256.</summary>
internal readonly record struct KillUnit(
    byte Player, DeathType DeathType, bool BySkill, int Unit,
    byte AttackerPlayer, int Attacker, int DamageId, float Damage, float X, float Z, byte Hits = 0)
{
    public const ushort Id = MsgClientToRoom.IdKillUnit;
    public const int Size = 29; // bytes

    public void Write(ByteBuffer body)
    {
        WriteWithoutHits(body);
        body.WriteByte(Hits);
    }

    /// <summary>In the game the unit adds the last byte itself.</summary>
    public void WriteWithoutHits(ByteBuffer body)
    {
        body.WriteByte(Player);
        body.WriteByte((byte)DeathType);
        body.WriteBoolean(BySkill);
        body.WriteInt(Unit);
        body.WriteByte(AttackerPlayer);
        body.WriteInt(Attacker);
        body.WriteInt(DamageId);
        body.WriteFloat(Damage);
        body.WriteFloat(X);
        body.WriteFloat(Z);
    }

    public static KillUnit Read(ByteBuffer body) => new(
        body.ReadByte(), (DeathType)body.ReadByte(), body.ReadBoolean(), body.ReadInt(),
        body.ReadByte(), body.ReadInt(), body.ReadInt(), body.ReadFloat(), body.ReadFloat(), body.ReadFloat(), body.ReadByte());
}
