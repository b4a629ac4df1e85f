/*
 * Numbers messages within 20000 to 25000, a range that also holds 20001 and 20014, which
 * EnterLobby and SaveDeck declare themselves.
 */
namespace Meridel;

/// <summary>What the client sends to the lobby.</summary>
public static class MsgClientToLobby
{
    public const ushort IdBegin = 20000;

    public const ushort IdApplyCombat = 20004;
    public const ushort IdCancelApply = 20005;
    public const ushort IdSetPauseState = 20032;
    public const ushort IdRequestClinetData = 20041;
    public const ushort IdClientPing = 20050;

    public const ushort IdEnd = 25000;
}
