namespace Meridel;

/// <summary>What the notice server says about news.</summary>
public sealed class AnnouncementData
{
    public enum codeStatus { success = 0, fail = -1 }

    public codeStatus code;
    public string? message;
    /// <summary>For scripts.</summary>
    public string? debug;
    public int latest_stamp;
    /// <summary>A notice waits to be shown in the lobby.</summary>
    public bool lobby;
}
