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

    /// <summary>
    /// 16 to 64 hexadecimal digits, empty for a server that has none. It stays when the address changes, so games keep
    /// their accounts under it.
    /// </summary>
    public string Name = "";

    /// <summary>For scripts.</summary>
    public bool IsEnable, IsReview;

    /// <summary>What the player is told during maintenance or about a new version.</summary>
    public string? Message;
    public XNRMessageControl.VersionStatus VersionStatus;
    public bool NeedHotUpdata = true;
}
