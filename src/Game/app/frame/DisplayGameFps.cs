/*
 * Copies the readings of FpsManager into labels every frame. The figures over the window show "?"
 * until that window has been full once, while the current rate and the count appear from the
 * start.
 */
using System.Globalization;

namespace Meridel;

/// <summary>Shows the frame rate and what it was lately. Each label may be missing.</summary>
public sealed class DisplayGameFps : Component, IEveryFrame
{
    public Label? m_QualityDisplayText, m_FpsDisplayText, m_TotalFrames, m_AverageFps, m_LowFpsRate, m_HighFpsRate;

    public void EveryFrame()
    {
        var fps = FpsManager.Instance;
        m_QualityDisplayText?.Text = GraphicsDetailsUtil.CurrentUsedQuality.ToString();
        m_FpsDisplayText?.Text = string.Create(CultureInfo.InvariantCulture, $"FPS: {fps.Fps:0.00} ");
        m_TotalFrames?.Text = fps.PastTotalGatherCount.ToString(CultureInfo.InvariantCulture);
        m_AverageFps?.Text = WhenFull($"{fps.PastAverageFps:0.00}");
        m_LowFpsRate?.Text = WhenFull($"{fps.PastLowFpsRate * 100:0.0}%");
        m_HighFpsRate?.Text = WhenFull($"{fps.PastHighFpsRate * 100:0.0}%");
    }

    /// <summary>
    /// Taking a FormattableString delays the formatting until the invariant culture is applied, so
    /// the decimal sign does not depend on the device.
    /// </summary>
    private static string WhenFull(FormattableString text) =>
        FpsManager.Instance.StatisticsPrepareOkFirstTime ? FormattableString.Invariant(text) : "?";
}
