namespace Meridel;

/// <summary>
/// What start and update ask of the network layer, which puts its answers here. Without it the game starts with the
/// resources that it has.
/// </summary>
internal static class ServerAnswers
{
    /// <summary>The server list is there.</summary>
    public static Func<bool> GetServerList = () => true;

    /// <summary>Acts on the state of the servers, once. A dialog may keep the start from going on.</summary>
    public static Action CheckInternal = () => { };

    public static Func<bool> FinishCheckInternal = () => true;

    /// <summary>The server asks for an update of the resources.</summary>
    public static Func<bool> NeedUpdata = () => false;

    /// <summary>Where the new resources are.</summary>
    public static Func<string> SrcVerPath = () => "";

    /// <summary>Takes the version of the resources, such as "1.2.3".</summary>
    public static Action<string> SetVersion = _ => { };
}
