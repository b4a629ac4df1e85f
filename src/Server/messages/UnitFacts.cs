namespace Meridel.Server;

/// <summary>How a unit stands. A zero tells nothing, and changes nothing in the game.</summary>
internal readonly record struct UnitFacts(short Unit, ushort MaxHp, ushort Hp, float X, float Z)
{
    public void Write(ByteBuffer body)
    {
        body.WriteShort(Unit);
        body.WriteUShort(MaxHp);
        body.WriteUShort(Hp);
        body.WriteFloat(X);
        body.WriteFloat(Z);
    }

    public static UnitFacts Read(ByteBuffer body) => new(
        body.ReadShort(), body.ReadUShort(), body.ReadUShort(), body.ReadFloat(), body.ReadFloat());
}
