namespace Meridel;

/// <summary>Counts seconds up or down, on the fixed step, and shows them as a text, on a slider or by a picture.</summary>
public sealed class UITimer : Component, IFixedStep
{
    public enum CountDown { TEXT, SLIDER, IMAAGEFILL }

    /// <summary>The largest unit that the text shows.</summary>
    public enum MaxTimeType { HOUR, MINUTE, SECOND }

    private bool _isCounting, isStart;
    private double _currentTime;
    private float refreshTime; // until the next refresh between whole seconds
    private int _displayTime;
    private int? _written; // the number that the text shows

    public bool _isCountdown;

    /// <summary>Begins to count whenever it is enabled.</summary>
    public bool isEnableStart;

    /// <summary>Shows whole seconds; else what the time is after each interval.</summary>
    public bool isUseMinuteSecond = true;
    public float intervalTime = 1;
    public float timeScale = 1;

    /// <summary>Where counting down ends, and counting up if it is above 0. Sliders and pictures are full at the second.</summary>
    public float _miniTime, _totalTime;
    public CountDown countDown;
    public MaxTimeType maxTimeType = MaxTimeType.MINUTE;

    /// <summary>The node that shows the time, below this one; empty: this one.</summary>
    public string _path = "";

    /// <summary>What shows the time. One that is not given is looked for on that node.</summary>
    public Label? _timeText;
    public Slider? _slider;
    public Picture? _image;

    /// <summary>Gets each time that is shown as a text.</summary>
    public Action<float>? ChangeHandler = _ => { };
    public Action? FinishHandler = () => { };

    public float TimeScale { get => timeScale; set => timeScale = value; }

    public double CurrentTime { get => _currentTime; set => _currentTime = value; }

    public bool IsStart => isStart;

    private bool HasRunOut => _isCountdown ? _currentTime <= _miniTime : _totalTime > 0 && _currentTime >= _totalTime;

    private Label? Text => _timeText ??= Find<Label>();
    private Slider? Slider => _slider ??= Find<Slider>();
    private Picture? Image => _image ??= Find<Picture>();

    public void StartCount(float currentTime, float totalTime)
    {
        _isCounting = isStart = true;
        _totalTime = totalTime;
        _currentTime = currentTime;
        _written = null;
        UpdateTime();
    }

    public void PauseCount() => _isCounting = false;

    public void ResumeCount() => _isCounting = true;

    public void StopCount()
    {
        _isCounting = isStart = false;
        FinishHandler?.Invoke();
    }

    /// <summary>Shows a time without counting.</summary>
    public void SetTime(float time)
    {
        _written = null;
        Show(time);
    }

    /// <summary>Shows a share, 0 to 1.</summary>
    public void SetSliderValue(float value)
    {
        value = Math.Clamp(value, 0, 1);
        Slider?.Value = value;
        if (countDown == CountDown.IMAAGEFILL)
            Image?.Fill = value;
    }

    public void FixedStep()
    {
        if (!isStart || !_isCounting)
            return;

        var step = Clock.StepLength * timeScale;
        _currentTime += _isCountdown ? -step : step;
        UpdateTime();
        if (HasRunOut)
            StopCount();
    }

    protected override void OnEnabled()
    {
        if (isEnableStart)
            StartCount(_isCountdown ? _totalTime : 0, _totalTime);
    }

    private void UpdateTime()
    {
        if (!isUseMinuteSecond)
        {
            refreshTime -= Clock.StepLength * timeScale;
            if (refreshTime > 0)
                return;

            refreshTime = intervalTime;
            Show(_currentTime);
            return;
        }

        var seconds = (int)_currentTime;
        if (seconds == _displayTime)
            return;

        // Counting down, a second that has begun counts whole.
        _displayTime = _isCountdown && _currentTime >= 0 ? seconds + 1 : seconds;
        Show(_displayTime);
    }

    private void Show(double time)
    {
        switch (countDown)
        {
            case CountDown.TEXT when Text is { } text:
                ChangeHandler?.Invoke((int)time);
                if (_written != (int)time)
                    text.Text = Format((int)time);

                _written = (int)time;
                break;
            case CountDown.SLIDER:
                Slider?.Value = ShareOf(time);
                break;
            case CountDown.IMAAGEFILL when Image is { } image:
                if (image.Kind != PictureKind.Filled)
                    image.FillKind = FillKind.Horizontal;

                image.Fill = ShareOf(time);
                break;
        }
    }

    private float ShareOf(double time) => _totalTime == 0 ? 0 : (float)(time / _totalTime);

    private string Format(int time)
    {
        var (hours, minutes, seconds) = (time / 3600, time % 3600 / 60, time % 60);
        return maxTimeType switch
        {
            MaxTimeType.HOUR => $"{hours:D2}:{minutes:D2}:{seconds:D2}",
            MaxTimeType.MINUTE => $"{minutes:D2}:{seconds:D2}",
            _ => $"{seconds}",
        };
    }

    private T? Find<T>() where T : class => Node.Find(_path)?.Get<T>();
}
