/*
 * Fills the label on creation with the built-in text of its id, passing it through
 * Language.ForceChangeArabic first.
 */
namespace Meridel;

/// <summary>Shows a built-in text, which needs no bundle.</summary>
public sealed class UILabelInternal : Component
{
    /// <summary>
    /// Zero or less, as by default, leaves the label's own text standing.
    /// </summary>
    public int m_TextId = -1;
    public Label? m_Text;

    public void SetTextId(int id)
    {
        if (id > 0)
            SetText(LanguageInternal.String(id));
    }

    public void SetText(string text)
    {
        if (m_Text.OrNull() is { } label)
            label.Text = Language.ForceChangeArabic(text, IsInArabic: true);
        else
            Repo.Warn($"not find Text ：{Node.Parent?.Name}/{Name}");
    }

    protected override void OnCreated() => SetTextId(m_TextId);
}
