/*
 * Plays the client's side of the protocol, from signing in to reporting units in a battle. The
 * constructor signs in and enters the lobby; after that the order is Apply, Follow and Load, and
 * only then the messages of a battle. Every step that needs an answer waits for it through
 * ScriptedLink.Take, and what it learns (Account, Way, Room) feeds the next step.
 */
using System.Net;

namespace Meridel.Server.Scripted;

/// <summary>A guest who says what he is told to. He begins in the lobby.</summary>
internal sealed class ScriptedPlayer : IDisposable
{
    private const byte Guest = 2;

    private readonly Action _serve;

    /// <param name="serve">Gives the server a turn, where it has no thread of its own.</param>
    public ScriptedPlayer(int loginPort, Action serve, string account = "", string secret = "", IPAddress? from = null)
    {
        _serve = serve;
        // The login connection lasts only until the result is taken. The lobby knows him by the
        // player id and ticket in it.
        using (var login = new ScriptedLink(loginPort, serve, from))
        {
            login.Send(SignIn.Id, new SignIn(Guest, account, secret).Write);
            Account = login.Take(SignInResult.Id, SignInResult.Read);
        }

        Lobby = new ScriptedLink(Account.Port, serve, from);
        Lobby.Send(EnterLobby.Id, new EnterLobby(Account.PlayerId, Account.Ticket).Write);
        Check.That(Lobby.Take(EnterGameResult.Id, EnterGameResult.Read).Result == 0, "the lobby has refused him");
    }

    public SignInResult Account { get; }
    public ScriptedLink Lobby { get; }
    public ScriptedLink Battle { get; private set; } = null!;
    /// <summary>
    /// Holds port, room and token, so that Enter can be called again without a new word from the
    /// lobby.
    /// </summary>
    public WayToBattle Way { get; set; }
    public CreateRoom Room { get; private set; }

    /// <summary>
    /// Means something only after Load, which reads the room.
    /// </summary>
    public byte Player => Room.OwnPlayer;

    public void TellVersion(string fingerprint) => Lobby.Send(GameVersion.Id, new GameVersion(fingerprint).Write);

    public void Apply(int stageType, int stage = -1, string deck = "Deck 1") =>
        Lobby.Send(ApplyCombat.Id, new ApplyCombat((byte)stageType, stage, deck, "zz").Write);

    /// <summary>To the battle that the lobby names.</summary>
    public Admission Follow(int message = MsgLobbyToClient.IdEnterRoom, params int[] skins)
    {
        Way = Lobby.Take(message, WayToBattle.Read);
        return Enter(hasRoom: false, lastKeyFrame: -1, skins);
    }

    /// <summary>With a new connection. An older one is left as it is.</summary>
    public Admission Enter(bool hasRoom, int lastKeyFrame, params int[] skins)
    {
        // Battle now names the new link, and Dispose closes only that one. Whoever still needs the
        // older link must keep it himself.
        Battle = new ScriptedLink(Way.Port, _serve);
        Battle.Send(EnterRoom.Id, new EnterRoom(Way.Room, Account.PlayerId, Way.Token, hasRoom, (short)lastKeyFrame, skins).Write);
        return Battle.Take(EnterRoomResult.Id, EnterRoomResult.Read).Result;
    }

    public void Load()
    {
        // Take leaves other messages in the inbox, so these two may come in either order.
        Room = Battle.Take(CreateRoom.Id, CreateRoom.Read);
        Battle.Take(MsgRoomToClient.IdLoadScene);
        Battle.Send(MsgClientToRoom.IdLoadCompleted);
    }

    public void Play(AddHandCard card, float x, float z) =>
        Battle.Send(PlayHandCard.Id, new PlayHandCard(card.Player, card.Card, x, z).Write);

    /// <summary>
    /// The other side is given as 1 - player, so player must be 0 or 1.
    /// </summary>
    public void Kill(int player, int unit, float x = 0, float z = 0) =>
        Battle.Send(KillUnit.Id, new KillUnit((byte)player, DeathType.Blow, false, unit, (byte)(1 - player), 2, 1, 50, x, z).Write);

    /// <summary>
    /// The first list is always that of player 0 and the second that of player 1, whichever side he
    /// plays himself.
    /// </summary>
    public void Report(UnitState[] first, UnitState[] second, int frame = 0) =>
        Battle.Send(UnitReport.Id, new UnitReport(0, 0, frame, [new(0, first), new(1, second)]).Write);

    /// <summary>A message that changes nothing, but shows that he is there.</summary>
    public void KeepAlive() => Battle.Send(DamageReport.Id, new DamageReport([]).Write);

    public void Dispose()
    {
        Lobby.Dispose();
        Battle?.Dispose();
    }
}
