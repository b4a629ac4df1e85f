/*
 * Passes what a seated peer sends straight to its battle. A peer without a seat may only ask to
 * enter, and is either handed to Battle.Enter, which seats it, or refused.
 */
namespace Meridel.Server;

/// <summary>Shows players to their seats, and hands what they say to their own battle alone.</summary>
internal sealed class BattleServer(PracticeServer server, Battles battles) : GameService(server, Service.Battle)
{
    private const int MostSkins = 2;

    public override void Receive(Peer peer, ushort id, ByteBuffer body)
    {
        if (peer.Seat is { } seat)
        {
            seat.Battle.Receive(seat, id, body);
            return;
        }

        Check.That(id == EnterRoom.Id, "not in a battle");
        var request = Check.Read(body, EnterRoom.Read);
        Check.Secret(request.Token);
        var hasValidSkins = request.Skins.Length <= MostSkins && request.Skins.All(Host.Tables.Skins.ContainsKey);
        if (hasValidSkins && battles.SeatFor(request) is { } his)
        {
            his.Battle.Enter(his, peer, request);
            return;
        }

        // Only the note tells the two reasons apart; the game gets the same refusal.
        peer.Note(hasValidSkins ? "refused: no such seat" : "refused: no such skins");
        peer.Send(EnterRoomResult.Id, new EnterRoomResult(Admission.Refused).Write);
    }

    /// <summary>
    /// A replaced peer has lost its Seat already, so its end does not unseat the newer connection.
    /// </summary>
    public override void OnLost(Peer peer) => peer.Seat?.Battle.Leave(peer.Seat);
}
