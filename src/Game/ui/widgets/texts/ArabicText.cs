namespace Meridel;

/// <summary>
/// While it is enabled, its label shows Arabic joined and in display order, whatever the game's language: for names
/// and other texts of players.
/// </summary>
public sealed class ArabicText : Component, IAfterFrame
{
    private Label? _label;
    private string? _given, _shown;

    void IAfterFrame.AfterFrame()
    {
        if (_label is null || _label.Text == _shown)
            return;

        _given = _label.Text;
        _shown = Typography.IsShapedArabic(_given) ? _given : Typography.ShapeArabic(_given, marks: false, hinduDigits: false);
        _label.Text = _shown;
    }

    protected override void OnEnabled() => _label = Node.Get<Label>();

    protected override void OnDisabled()
    {
        if (_label is not null && _label.Text == _shown)
            _label.Text = _given!;

        _given = _shown = null;
    }
}
