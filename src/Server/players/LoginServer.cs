namespace Meridel.Server;

/// <summary>Signs players in, new guests too, and sends them on to the lobby.</summary>
internal sealed class LoginServer(PracticeServer server, ServerOptions options, Accounts accounts, Tickets tickets, int lobbyPort)
    : GameService(server, options, "login", options.Ports[1], mostSilence: TimeSpan.FromMinutes(1))
{
    private const byte Guest = 2;
    private const byte SignedIn = 0, Unknown = 1;

    public override void Receive(Peer peer, ushort id, ByteBuffer body)
    {
        if (id != SignIn.Id || peer.Account is not null)
            throw new InvalidDataException("not now");

        var request = SignIn.Read(body);
        Check.End(body);
        Check.Text(request.Account, Check.LongestText);
        Check.Text(request.Secret, Check.LongestSecret);

        peer.Account = Find(request, out var secret);
        var result = peer.Account is not { } account
            ? new SignInResult(Unknown, 0, "", "", "", 0, "", 0)
            : new SignInResult(SignedIn, account.Id, account.Login, secret, peer.Address.ToString(), (ushort)lobbyPort, tickets.Issue(account.Id), NewSeed());
        peer.Send(SignInResult.Id, result.Write);
    }

    private Account? Find(SignIn request, out string secret)
    {
        secret = request.Secret;
        if (request.Kind != Guest)
            return null;

        var isNew = request.Account.Length == 0 && secret.Length == 0;
        return isNew ? accounts.Add(out secret) : accounts.Find(request.Account, secret);
    }

    // 0 and 1 would hide nothing.
    private static ushort NewSeed() => (ushort)Random.Shared.Next(2, ushort.MaxValue);
}
