/*
 * Starts a ripple at the node's place each time the component is enabled, at once or after
 * m_delayTime. The PzHeatDistortionCheap that draws it is either set beforehand or found by its
 * tag in OnCreated; without one, nothing ripples.
 */
using System.Collections;

namespace Meridel;

/// <summary>On an effect: ripples the picture around it whenever it appears.</summary>
public sealed class PlayHeatDistortionCheap : Component
{
    public float m_delayTime, m_lifeTime = 1;
    public float m_amplitude = 0.2f, m_amplitudeDumpSpeed = 1, m_frequency = 30, m_speed = 20;
    public Color m_colorTint = new(1, 0, 0);
    public float m_colorTintIntensity = 2, m_colorTintDumpScale = 0.03f;
    public PzHeatDistortionCheap? m_cHeatDistortion;

    protected override void OnCreated() =>
        m_cHeatDistortion ??= Scenes.FindTagged(CGameObjectTag.TagHeatDistortionCheap)?.Get<PzHeatDistortionCheap>();

    protected override void OnEnabled()
    {
        if (m_delayTime > 0 && m_cHeatDistortion.Exists())
            Run(RippleLater());
        else
            Ripple();
    }

    private IEnumerator RippleLater()
    {
        yield return Wait.Seconds(m_delayTime);
        // Node.Position is read after the wait, so the ripple begins where the effect has got to
        // by then.
        Ripple();
    }

    private void Ripple() => m_cHeatDistortion.OrNull()?.StartHeatDistortion(
        Node.Position, m_lifeTime, m_amplitude, m_amplitudeDumpSpeed, m_frequency, m_speed,
        m_colorTint, m_colorTintIntensity, m_colorTintDumpScale);
}
