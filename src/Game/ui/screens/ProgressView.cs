namespace Meridel;

/// <summary>What the screens of the start have in common: a line that says what is done, and how much of it.</summary>
internal sealed class ProgressView
{
    private readonly UILabel? _text, _tip;
    private readonly Slider? _bar;
    private readonly UISmoothProgress loadingProgress = new();
    private readonly Func<bool> _isSmooth; // scripts may change it at any time
    private readonly Func<float, string> _percent;

    /// <summary>While it is smooth the value moves at this speed, else it jumps. The last argument writes it, from 0 to 1.</summary>
    public ProgressView(
        UILabel? text, UILabel? tip, Slider? bar,
        UISmoothProgress.FormulaParameter speed, Func<bool> isSmooth, Func<float, string> percent)
    {
        (_text, _tip, _bar) = (text, tip, bar);
        _isSmooth = isSmooth;
        _percent = percent;
        loadingProgress.Init(speed);
        text?.text = "";
    }

    /// <summary>The value on show, while it moves smoothly.</summary>
    public float Progress => loadingProgress.CurrentProgress;

    /// <summary>The last value set.</summary>
    public float Target { get; private set; }

    /// <summary>It is the last one set.</summary>
    public bool IsReached => !_isSmooth() || loadingProgress.ReachedEndProgress;

    /// <summary>Every frame.</summary>
    public void Move()
    {
        if (_isSmooth() && loadingProgress.Update())
            Write(loadingProgress.CurrentProgress);
    }

    /// <summary>From 0 to 1.</summary>
    public void SetProgress(float progress)
    {
        Target = progress;
        if (_text is null)
            return;

        if (_isSmooth())
            loadingProgress.Follow(progress);
        else
            Write(progress);
    }

    /// <summary>Arabic reads from the right: the percentage comes first in the line.</summary>
    public void ArrangeForLanguage()
    {
        if (Language.IsArabic())
            Utility.ExchangeChildTransIndex(_text?.Node, _tip?.Node);
    }

    private void Write(float progress)
    {
        _text?.text = _percent(progress);
        _bar?.Value = progress;
    }
}
