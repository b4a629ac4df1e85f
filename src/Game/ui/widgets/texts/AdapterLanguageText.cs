/*
 * On creation it reads the row of the label's alignment and keeps that row's left and right value,
 * then picks one by the current language. The choice is made on every enabling as well as on a
 * language change, because a disabled component is unsubscribed and would miss changes.
 */
namespace Meridel;

/// <summary>Mirrors a text and the ornament beside it when the language is written from the right.</summary>
public sealed class AdapterLanguageText : Component
{
    private TextAlign leftTextAnchor = TextAlign.Left, rightTextAnchor = TextAlign.Right;

    public Node? leftObj, rightObj;

    private Label? _txt => field ??= Node.Get<Label>();

    /// <summary>The same row on both sides.</summary>
    public void GetTextAnchor()
    {
        if (_txt is not { } label)
            return;

        // Integer division drops the column, which relies on three neighbouring values per row,
        // from left to right: 5 gives 3, so left is 3 and right is 5. A centred label therefore
        // moves to one side too.
        var row = (int)label.Style.Align / 3 * 3;
        leftTextAnchor = (TextAlign)row;
        rightTextAnchor = (TextAlign)(row + 2);
    }

    public void AdatpterText()
    {
        if (_txt is not { } label)
            return;

        var isArabic = Language.IsArabic();
        label.Style = label.Style with { Align = isArabic ? rightTextAnchor : leftTextAnchor };
        SetObjActice(rightObj, isArabic);
        SetObjActice(leftObj, !isArabic);
    }

    public void SetObjActice(Node? obj, bool show) => obj.OrNull()?.Active = show;

    protected override void OnCreated() => GetTextAnchor();

    protected override void OnEnabled()
    {
        LanguageChangeClass.Instance.LanguageChangeEvent += Follow;
        AdatpterText();
    }

    protected override void OnDisabled() => LanguageChangeClass.Instance.LanguageChangeEvent -= Follow;

    private void Follow(int languageCode) => AdatpterText();
}
