namespace Meridel;

/// <summary>Knows where the living units are.</summary>
public sealed partial class AgentManager
{
    public static AgentManager Instance { get; } = new();

    public void Startup() { }

    internal void Update() { }

    public void Release() { }

    public void Shutdown() { }
}
