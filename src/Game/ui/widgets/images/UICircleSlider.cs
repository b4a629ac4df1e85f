namespace Meridel;

/// <summary>Fills a circle, with a mark that goes round at its end.</summary>
public sealed class UICircleSlider : Component
{
    public float m_Value;
    public bool m_Clockwise = true;
    public Picture? m_Slider;
    public Node? m_Affix;

    /// <summary>From 0 to 1.</summary>
    public float Value
    {
        get => m_Value;
        set
        {
            m_Value = value;
            if (!m_Slider.Exists() || !m_Affix.Exists())
                return;

            m_Slider.Clockwise = m_Clockwise;
            m_Slider.Fill = value;
            m_Affix.Angles = new(0, 0, value * (m_Clockwise ? -360 : 360));
        }
    }
}
