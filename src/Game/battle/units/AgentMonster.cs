namespace Meridel;

/// <summary>A unit that walks and fights in the field.</summary>
public class AgentMonster : Agent
{
    public override TsAIType GetAIType() => TsAIType.CAIMonster;

    public override void AddHateValue(Agent attacker, float value, HateFromOrigin origin) => HateList.AddHateValue(attacker, value);
}
