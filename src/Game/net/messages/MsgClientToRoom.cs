/*
 * Numbers the messages to the room; an id travels as the ushort type in the packet header, so both
 * sides must agree on it.
 */
namespace Meridel;

/// <summary>What the client sends to the battle room.</summary>
public static class MsgClientToRoom
{
    /// <summary>
    /// The start belongs to the range: IdEnterRoom has the same value.
    /// </summary>
    public const ushort IdBegin = 10000;

    public const ushort IdEnterRoom = 10000;
    public const ushort IdGiveUpCombat = 10001;
    public const ushort IdLoadCompleted = 10002;
    public const ushort IdKillUnit = 10003;
    public const ushort IdSetUnitTarget = 10004;
    public const ushort IdPlayHandCard = 10005;
    public const ushort IdCallUnit = 10006;
    public const ushort IdExecuteGMCommand = 10007;
    /// <summary>
    /// The numbers have gaps, here 10008 to 10010, so an id does not follow from its place in the
    /// list.
    /// </summary>
    public const ushort IdUpdateLoadProgress = 10011;
    public const ushort IdUpdateUnitInfo = 10012;
    public const ushort IdSetPauseState = 10013;
    public const ushort IdUseChatFace = 10014;
    public const ushort IdSyncBuffStatus = 10016;
    public const ushort IdUnlockCard = 10017;
    public const ushort IdSyncRoomData = 10018;
    public const ushort IdTestFpsSyncReturn = 10019;
    public const ushort IdSyncUnitDamage = 10020;
    public const ushort IdChangeCardExcelId = 10021;
    public const ushort IdFinishChangeCard = 10022;

    /// <summary>
    /// Exclusive, as 15000 is already IdEnterRoomResult.
    /// </summary>
    public const ushort IdEnd = 15000;
}
