namespace Meridel;

/// <summary>Gives the label on its node a smaller font for a longer text.</summary>
public sealed class AdapterUIText : Component
{
    /// <summary>Texts narrower than this get that size.</summary>
    public sealed class LimitClas
    {
        public int limitWidth, fontSize;
    }

    private UILabel? txt;
    private TextStyle defSetting; // texts are measured at the size that the label had first
    private bool isInit;

    public bool isUsing;

    /// <summary>The first one that fits counts.</summary>
    public LimitClas[] limitList = [];

    public void Init()
    {
        if (!isUsing)
            return;

        txt = Node.Get<UILabel>();
        defSetting = txt?.Text?.Style ?? default;
        isInit = true;
    }

    /// <param name="label">Not used: the one found at the start is sized.</param>
    public void UpdateTextFontSize(string text, UILabel? label)
    {
        if (!isUsing)
            return;

        if (!isInit)
            Init();

        if (limitList is not { Length: > 0 })
        {
            Repo.LogError(" list error ");
            return;
        }

        if (txt is null)
        {
            Repo.LogError("get uilabel failure");
            return;
        }

        var width = GetTextWidth(text);
        if (Repo.IsLog)
            Repo.Log($" AdapterUIText str = {text}, preWidth = {width},limitList.Length ={limitList.Length}");

        foreach (var limit in limitList)
        {
            if (Repo.IsLog)
                Repo.Log($" AdapterUIText str = {text}, preWidth = {width},"
                    + $"limitItem.limitWidth ={limit.limitWidth},limitItem.fontSize ={limit.fontSize}");

            if (width >= limit.limitWidth)
                continue;

            txt.fontSize = limit.fontSize;
            return;
        }
    }

    /// <summary>On one line, in the font of the current language.</summary>
    public float GetTextWidth(string text) => Typography.Width(text, defSetting with { Font = txt?.Text?.Style.Font });

    protected override void OnCreated() => Init();
}
