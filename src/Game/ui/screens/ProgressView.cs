namespace Meridel;

/// <summary>What the screens of the start have in common: a line that says what is done, and how much of it.</summary>
internal sealed class ProgressView
{
    private readonly UILabel? _text, _tip;
    private readonly Slider? _bar;
    private readonly UISmoothProgress? _smooth;
    private readonly Func<float, string> _percent;

    /// <summary>The value moves at this speed, or jumps without one. The last argument writes it, from 0 to 1.</summary>
    public ProgressView(
        UILabel? text, UILabel? tip, Slider? bar, UISmoothProgress.FormulaParameter? speed, Func<float, string> percent)
    {
        (_text, _tip, _bar, _percent) = (text, tip, bar, percent);
        text?.text = "";
        if (speed is null)
            return;

        _smooth = new UISmoothProgress();
        _smooth.Init(speed);
    }

    /// <summary>The value on show, while it moves smoothly.</summary>
    public float Progress => _smooth?.CurrentProgress ?? 0;

    /// <summary>It is the last one set.</summary>
    public bool IsReached => _smooth?.ReachedEndProgress ?? true;

    /// <summary>Every frame.</summary>
    public void Move()
    {
        if (_smooth is not null && _smooth.Update())
            Write(_smooth.CurrentProgress);
    }

    /// <summary>From 0 to 1.</summary>
    public void SetProgress(float progress)
    {
        if (_text is null)
            return;

        if (_smooth is null)
            Write(progress);
        else
            _smooth.Follow(progress);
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
