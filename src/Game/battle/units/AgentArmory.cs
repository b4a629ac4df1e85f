namespace Meridel;

/// <summary>A building that never fights. The server lets units out of it.</summary>
public class AgentArmory : AgentBuilding
{
    public override TsAIType GetAIType() => TsAIType.CAIArmory;
}
