using System.Text.RegularExpressions;
using FontSlot = Meridel.ResourceFontManager.FontType;

namespace Meridel;

/// <summary>Shows a text of the language table, or one that a script gives it, in the player's language and its fonts.</summary>
public sealed partial class UILabel : Component
{
    /// <summary>When a label takes the text of its id by itself.</summary>
    public enum EventCall { Create, Enable, None }

    private Label? _text;
    private AdapterUIText? _adapterUIText;
    private bool isInitAdapter;

    public EventCall eventCall;

    /// <summary>A label without a slot keeps its font, and its text when the language changes.</summary>
    public FontSlot _fontType = FontSlot.Default;

    /// <summary>0 or less: none.</summary>
    public int textID;

    public Label? Text => _text ??= Node.Get<Label>();

    /// <summary>Setting it ends the tie to the table.</summary>
    public string text
    {
        get => Text?.Text ?? "";
        set
        {
            if (Text is null)
                return;

            TextID = -1;
            SetText(value);
        }
    }

    public int TextID
    {
        set
        {
            textID = value;
            SetTextID(value);
        }
    }

    public FontSlot FontType { get => _fontType; set => _fontType = value; }

    public int fontSize
    {
        get => Text?.Style.Size ?? 0;
        set
        {
            if (Text is { } label)
                label.Style = label.Style with { Size = value };
        }
    }

    public Color color
    {
        set => Text?.Color = value;
    }

    public void SetTextID(int id)
    {
        if (id > 0)
            SetText(Language.String(id));
    }

    public void SetTextEvent(EventCall call)
    {
        if (call == eventCall)
            SetTextID(textID);
    }

    /// <summary>Takes the text of the id anew, or waits until the texts are loaded.</summary>
    public void ResetText(bool fromCallBack)
    {
        if (textID <= 0)
            return;

        var found = Language.String(textID);
        if (found != Language.emptyStr)
        {
            SetText(found);
        }
        else if (fromCallBack)
        {
            Repo.LogError($"{Name} UILabel textID={textID} Should use Internal Text");
        }
        else
        {
            Language.onLanguageLoaded -= onLanguageLoaded;
            Language.onLanguageLoaded += onLanguageLoaded;
        }
    }

    public void SetText(string? value)
    {
        value ??= "";
        if (Text is not { } label)
        {
            Repo.Warn($"not find Text ：{Node.Parent?.Name}/{Name}");
            return;
        }

        label.Text = Language.IsArabic() ? Typography.ShapeArabic(Tags().Replace(value, ""), marks: false, hinduDigits: false) : value;
        UpdateAdapterText(value);
    }

    public Font? GetFont(FontSlot type) => ResourceFontManager.Instance.GetFontByType(type);

    public void UpdateAdapterText(string value)
    {
        if (!isInitAdapter)
            InitAdapter();

        _adapterUIText?.UpdateTextFontSize(value, this);
    }

    public void InitAdapter()
    {
        _adapterUIText = Node.Get<AdapterUIText>();
        isInitAdapter = true;
    }

    /// <summary>Tells how wide the text wants to be, and how wide the label is.</summary>
    public void CheckTextWidth(Action<float, float>? callBack)
    {
        if (callBack is not null && Text is { } label)
            callBack(label.PreferredSize.X, Node.Get<UiRect>()?.Area.Width ?? 0);
    }

    public void LanguageChange(int languageCode)
    {
        if (_fontType == FontSlot.Default)
            return;

        TakeFont();
        ResetText(false);
    }

    public void onLanguageLoaded()
    {
        Language.onLanguageLoaded -= onLanguageLoaded;
        ResetText(true);
    }

    protected override void OnCreated()
    {
        LanguageChangeClass.Instance.LanguageChangeEvent += LanguageChange;
        SetTextEvent(EventCall.Create);
        LanguageChange(Language.LanguageType);
    }

    protected override void OnEnabled() => SetTextEvent(EventCall.Enable);

    protected override void OnDestroyed()
    {
        LanguageChangeClass.Instance.LanguageChangeEvent -= LanguageChange;
        Language.onLanguageLoaded -= onLanguageLoaded;
    }

    private void TakeFont()
    {
        if (Text is { } label && GetFont(_fontType) is { } font)
            label.Style = label.Style with { Font = font };
    }

    [GeneratedRegex("<.*?>")]
    private static partial Regex Tags();
}
