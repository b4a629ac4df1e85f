/*
 * Answers a sign-in with either a ticket for the lobby or a refusal. An empty account and secret
 * make a new guest; a pair that the accounts know goes straight on. Both ways meet in SendOn,
 * which ties the peer to the account before it replies.
 */
using System.Net;

namespace Meridel.Server;

/// <summary>Signs players in, new guests too, and sends them on to the lobby.</summary>
internal sealed class LoginServer(PracticeServer server, Accounts accounts, Tickets tickets, LobbyServer lobby)
    : GameService(server, Service.Login)
{
    private const byte Guest = 2;
    private const byte SignedIn = 0, Unknown = 1, NotNow = 2, DiskFull = 3;

    public override void Receive(Peer peer, ushort id, ByteBuffer body)
    {
        // SendOn sets Player, so a second sign-in over the same connection fails here.
        Check.That(id == SignIn.Id && peer.Player is null, "not now");
        var request = Check.Read(body, SignIn.Read);
        Check.Text(request.Account);
        Check.Secret(request.Secret);

        if (request is (Guest, "", ""))
            AddGuest(peer);
        else if (request.Kind == Guest && accounts.Find(request.Account, request.Secret) is { } account)
            SendOn(peer, account, request.Secret);
        else
            Refuse(peer, Unknown);
    }

    // He learns his secret only when it is sure to sign him in again.
    private void AddGuest(Peer peer)
    {
        var secret = accounts.NewSecret();
        // Raised before Add, because the callback lowers it: the other way round, a callback that
        // ran at once would leave the peer held.
        peer.IsHeld = true;
        accounts.Add(secret, lobby.Has, account =>
        {
            peer.IsHeld = false;
            if (account is not null)
                SendOn(peer, account, secret);
            else if (accounts.IsDiskFull && IPAddress.IsLoopback(peer.Address))
                Refuse(peer, DiskFull); // it is his own disk
            else
                Refuse(peer, NotNow);
        });
    }

    private void SendOn(Peer peer, Account account, string secret)
    {
        peer.Player = account.Id;
        // The upper bound is exclusive, so the seed lies between 2 and 65534.
        var seed = (ushort)Host.Random.Next(2, ushort.MaxValue); // 0 and 1 would hide nothing
        var ticket = tickets.Issue(account.Id);
        var host = peer.Address.ToString();
        var way = new SignInResult(SignedIn, account.Id, account.Login, secret, host, (ushort)lobby.Port, ticket, seed);
        peer.Send(SignInResult.Id, way.Write);
    }

    private static void Refuse(Peer peer, byte result) =>
        peer.Send(SignInResult.Id, new SignInResult(result, 0, "", "", "", 0, "", 0).Write);
}
