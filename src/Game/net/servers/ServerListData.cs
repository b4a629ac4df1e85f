namespace Meridel;

/// <summary>The last answer to the question for the servers.</summary>
public sealed class ServerListData
{
    /// <summary>The store's page for a new version.</summary>
    public string? AppVerPath;
    /// <summary>Where the new resources are.</summary>
    public string? SrcVerPath;
    public string? LoginIp;
    public int LoginPort;
    /// <summary>The player has an account for each. It stays when the address changes, and is empty for a server without one.</summary>
    public string Name = "";

    /// <summary>For scripts.</summary>
    public bool IsEnable, IsReview;

    /// <summary>What the player is told during maintenance or about a new version.</summary>
    public string? Message;
    public XNRMessageControl.VersionStatus VersionStatus;
    public bool NeedHotUpdata = true;
}
