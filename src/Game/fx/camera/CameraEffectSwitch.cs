namespace Meridel;

/// <summary>Gives a camera fog, haze and colours where the graphics quality allows them.</summary>
public sealed class CameraEffectSwitch : Component
{
    public Node? m_TransparentQuad;
    public ImageEffect? m_ColorCorrectionCurves;

    public static CameraEffectSwitch? Instance { get; private set; }

    /// <summary>What cameras do when they start.</summary>
    public static bool EffectToggle { get; set; } = true;

    /// <summary>Whether there is time to paint over the whole picture in every frame.</summary>
    public static bool PaintsOver => EffectToggle && !Quality.IsSlow;

    protected override void OnStarted()
    {
        Instance = this;
        ToggleEffectSwitch(EffectToggle);
    }

    protected override void OnDestroyed()
    {
        if (Instance == this)
            Instance = null;
    }

    public void ToggleEffectSwitch(bool on)
    {
        SceneLook.Fog.On = on;
        m_TransparentQuad?.Active = on;
        m_ColorCorrectionCurves?.Enabled = on && !Quality.IsSlow;
    }
}
