/*
 * Gathers a replay from its slices, one upload per peer, and hands the whole to the shelf. Each
 * slice is answered with go on, refused or stored, and a refusal drops what was gathered.
 */
namespace Meridel.Server;

/// <summary>Replays that players are sharing, slice by slice. When too many are under way, the oldest has to begin anew.</summary>
internal sealed class Uploads(ReplayShelf shelf)
{
    private const int LargestSlice = 16_000, Largest = 256 << 10; // bytes
    private const int MostAtOnce = 64;

    private readonly OrderedDictionary<Peer, (int Size, List<byte> Bytes)> _begun = [];

    public void Take(Peer peer, ReplaySlice slice)
    {
        if (slice is { Offset: 0, Size: > 0 and <= Largest })
            Begin(peer, slice.Size);

        // A slice must carry on exactly where the last one ended: after 16,000 bytes, offset
        // 16,000 with the same size as before.
        var isNext = _begun.TryGetValue(peer, out var upload) && slice.Size == upload.Size && slice.Offset == upload.Bytes.Count;
        if (!isNext || slice.Bytes.Length is 0 or > LargestSlice || slice.Bytes.Length > slice.Size - slice.Offset)
        {
            Forget(peer);
            peer.Note("refused: a slice that does not fit");
            Answer(peer, UploadResult.Refused);
            return;
        }

        upload.Bytes.AddRange(slice.Bytes);
        if (upload.Bytes.Count < upload.Size)
        {
            Answer(peer, UploadResult.GoOn);
            return;
        }

        // The local tuple still refers to the list, so the bytes outlive their entry.
        Forget(peer);
        peer.IsHeld = true;
        shelf.Share([.. upload.Bytes], code =>
        {
            peer.IsHeld = false;
            Answer(peer, code is null ? UploadResult.Refused : UploadResult.Stored, code ?? "");
        });
    }

    public void Forget(Peer peer) => _begun.Remove(peer);

    private void Begin(Peer peer, int size)
    {
        Forget(peer);
        // The peer's own entry is gone by now, so starting again at the limit pushes nobody out.
        // Index 0 was begun longest ago.
        if (_begun.Count == MostAtOnce)
            _begun.RemoveAt(0);

        _begun.Add(peer, (size, []));
    }

    private static void Answer(Peer peer, UploadResult result, string code = "") =>
        peer.Send(UploadAnswer.Id, new UploadAnswer(result, code).Write);
}
