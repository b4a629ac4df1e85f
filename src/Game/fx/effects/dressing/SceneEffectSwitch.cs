namespace Meridel;

/// <summary>Shows a scene's optional effects and its fog where the graphics quality allows them.</summary>
public sealed class SceneEffectSwitch : Component
{
    public Node?[] m_EffectObjects = [];

    public static SceneEffectSwitch? Instance { get; private set; }

    /// <summary>What scenes do when they start.</summary>
    public static bool EffectToggle { get; set; } = true;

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
        foreach (var effect in m_EffectObjects)
            effect.OrNull()?.Active = on;
    }
}
