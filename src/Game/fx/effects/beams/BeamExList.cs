namespace Meridel;

/// <summary>On the root of an effect tagged "EffectBeam": hands its unit's target to all beams.</summary>
public sealed class BeamExList : Component
{
    public BeamEx?[]? m_beamList;

    public void SetAgentTarget(Agent? cTarget)
    {
        foreach (var beam in m_beamList ?? [])
            beam?.SetAgentTarget(cTarget);
    }

    public void ClearAgentTarget() => SetAgentTarget(null);

    public void Enable(bool bEnable)
    {
        foreach (var beam in m_beamList ?? [])
            beam?.Node.Active = bEnable;
    }
}
