namespace Meridel;

/// <summary>What the slider of a bar shows: the health, or what is missing of it.</summary>
public enum HPTY { ZORE, ONE }

/// <summary>A unit's bar: its health, its level, and the time that it has left.</summary>
public sealed class UIHUDFix : Component, IEveryFrame
{
    private static (int Frame, bool ShowsLevel) _setting = (-1, false); // read once a frame for all bars

    public HPTY hpty = HPTY.ONE;

    private bool isClone; // its level is negative, and never shown
    private bool isSetLifeCycle;
    private (int Points, int Percent) _written = (-1, -1);
    private Slider? _bloodHp;
    private UITimer? _uiTimer;
    private Node? _baseTransform, _level;
    private Label? _hpText, _levelText;

    /// <summary>The unit has been hurt once.</summary>
    public bool IsFirstAttacked { get; set; }

    protected override void OnCreated()
    {
        _bloodHp = Node.GetBelow<Slider>();
        _uiTimer = Node.GetBelow<UITimer>(inactive: true);
        _baseTransform = Node.Find("BaseInfo");
        _hpText = Node.Find("BaseInfo/HP")?.Get<Label>();
        _level = Node.Find("Level");
        _levelText = Node.Find("Level/LvNum")?.Get<Label>();
    }

    protected override void OnDisabled()
    {
        isSetLifeCycle = false;
        InitTimer();
        SetTimeShow(false);
    }

    public void EveryFrame()
    {
        if (_setting.Frame != Clock.FrameCount)
            _setting = (Clock.FrameCount, GameSetting.Instance.ShowUnitLevel);

        _level?.Active = _setting.ShowsLevel && !isClone;
        if (isSetLifeCycle)
            _uiTimer!.TimeScale = TsTime.timeScale; // it counts by itself, but the unit lives by the battle's clock
    }

    /// <param name="hp">1 = full.</param>
    public void SetHp(float hp)
    {
        if (hp < 1)
            IsFirstAttacked = true;

        var share = Math.Clamp(hp, 0, 1);
        _bloodHp?.Value = hpty == HPTY.ONE ? 1 - share : share;
    }

    /// <summary>As "350(70%)".</summary>
    public void SetHpText(float hpText, float MaxHP)
    {
        // Multiplied first, or 350 of 500 would fall just short of 70.
        var shown = (Points: (int)hpText, Percent: MaxHP > 0 ? (int)(hpText * 100.0 / MaxHP) : 0);
        if (shown == _written || _hpText is not { } text)
            return;

        _written = shown;
        text.Text = $"{shown.Points}({shown.Percent}%)";
    }

    public void SetTechLevel(int techLevel)
    {
        if (_levelText is not { } text)
            return;

        isClone = techLevel < 0;
        if (isClone)
            _level?.Active = false;

        text.Text = NumberText.Of(techLevel);
    }

    /// <summary>Begins to count the seconds down, unless it does already. 0 or less: the unit has no end.</summary>
    public void SetLifeCycle(int lifeTime) => SetLifeCycle(lifeTime, 0);

    internal void SetLifeCycle(int lifeTime, float age)
    {
        if (lifeTime <= 0)
        {
            SetTimeShow(false);
            return;
        }

        if (isSetLifeCycle || _uiTimer is not { } timer)
            return;

        isSetLifeCycle = true;
        SetTimeShow(true);
        timer.StartCount(lifeTime - age, lifeTime);
    }

    public void ShowBase(bool isShow) => _baseTransform?.Active = isShow;

    public void InitTimer()
    {
        if (!isSetLifeCycle)
            _uiTimer?.SetSliderValue(1);
    }

    public void SetTimeShow(bool value) => _uiTimer?.Node.Active = value;
}
