namespace Meridel;

/// <summary>Shows where the registry has filed the units, at the height of its node.</summary>
public sealed class AgentManagerDebugger : Component, IEveryFrame
{
    void IEveryFrame.EveryFrame() => AgentManager.Instance.DebugDraw(Node.Position.Y);
}
