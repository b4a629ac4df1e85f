namespace Meridel;

/// <summary>Keeps recorded battles, and fetches those that others offer.</summary>
public sealed partial class REC_RecordData
{
    public static REC_RecordData Instance { get; } = new();

    /// <summary>Scripts say when battles may be fetched; none has said so yet.</summary>
    public void StartDownloadRecord() { }
}
