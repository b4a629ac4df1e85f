namespace Meridel;

/// <summary>Takes a panel with models and effects out of sight without closing it.</summary>
public sealed class PanelDisplayObjectsControl : Component
{
    /// <summary>Seen by the camera of the interface, or by none.</summary>
    public Node?[] m_objectsForLayer = [];
    public Node?[] m_objectsForEffect = [];

    /// <summary>They take the pointer.</summary>
    public Canvas?[] m_GraphicRaycasters = [];

    private int m_LayerOutUI = -1, m_LayerUI = -1;

    protected override void OnCreated()
    {
        m_LayerOutUI = Layers.Number("OutUI");
        m_LayerUI = Layers.Number("UI");
    }

    public void SetActive(bool active)
    {
        foreach (var shown in m_objectsForLayer)
            shown.OrNull()?.Layer = active ? m_LayerUI : m_LayerOutUI;

        foreach (var effect in m_objectsForEffect)
            effect.OrNull()?.Active = active;

        foreach (var canvas in m_GraphicRaycasters)
            canvas.OrNull()?.TakesPointer = active;
    }
}
