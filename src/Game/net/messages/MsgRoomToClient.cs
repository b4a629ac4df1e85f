/*
 * Numbers what the room sends, in the range directly behind that of MsgClientToRoom. Some names
 * stand in both classes with different values and no fixed distance between them: IdKillUnit is
 * 10003 there and 15007 here, IdPlayHandCard 10005 and 15011, so neither can be computed from the
 * other.
 */
namespace Meridel;

/// <summary>What the battle room sends to the client.</summary>
public static class MsgRoomToClient
{
    /// <summary>
    /// These are int, unlike the ushort ids of MsgClientToRoom. As constants that fit, they still
    /// convert by themselves where a ushort is wanted, such as msgId in SendPacket; an int variable
    /// would need a cast.
    /// </summary>
    public const int IdBegin = 15000;

    public const int IdEnterRoomResult = 15000;
    public const int IdCreateRoom = 15001;
    public const int IdLoadScene = 15002;
    public const int IdPrepareCombat = 15003;
    public const int IdStartCombat = 15004;
    public const int IdEndCombat = 15005;
    public const int IdCreateUnit = 15006;
    public const int IdKillUnit = 15007;
    public const int IdSetUnitTarget = 15008;
    public const int IdClearHandCard = 15009;
    public const int IdAddHandCard = 15010;
    public const int IdPlayHandCard = 15011;
    public const int IdUpdateEnergyData = 15012;
    public const int IdUpdateDeckCardCount = 15013;
    public const int IdConsoleMessage = 15014;
    public const int IdScriptTextMsg = 15015;
    public const int IdKeyFrameData = 15016;
    public const int IdKeyFrameCumulateData = 15017;
    public const int IdStartCountDown = 15018;
    public const int IdUpdateLoadProgress = 15020;
    public const int IdReplayHeaderData = 15021;
    public const int IdReplayBattleData = 15022;
    public const int IdReplayOpponentData = 15023;
    public const int IdReplayEndData = 15024;
    public const int IdUpdateCurData = 15025;
    public const int IdAddChatFace = 15026;
    public const int IdSyncBuffStatus = 15027;
    public const int IdUnLockCard = 15028;
    public const int IdTestFpsSync = 15029;
    public const int IdPlayNextHandCard = 15033;
    public const int IdNotifySyncServerData = 15034;
    public const int IdCardForChange = 15035;
    public const int IdChangeCardResult = 15036;
    public const int IdRemoveHandCard = 15037;

    /// <summary>
    /// Exclusive, as 20000 is where MsgClientToLobby begins.
    /// </summary>
    public const int IdEnd = 20000;
}
