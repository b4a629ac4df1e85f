/*
 * Tells a client in one byte why its request led to no battle.
 */
namespace Meridel;

/// <summary>
/// The position is the number sent, from 0 to 3, so order matters.
/// </summary>
internal enum CombatRefusal : byte { LeftQueue, NoSuchStage, DeckNotValid, NoOpponent }

/// <summary>There will be no battle, and why.</summary>
internal readonly record struct CanelCombatApply(CombatRefusal Reason)
{
    public const ushort Id = MsgLobbyToClient.IdCanelCombatApply;

    public void Write(ByteBuffer body)
    {
        body.WriteByte((byte)Reason);
    }

    public static CanelCombatApply Read(ByteBuffer body) => new((CombatRefusal)body.ReadByte());
}
