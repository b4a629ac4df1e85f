namespace Meridel;

/// <summary>The round shadow under a unit: switches the mark on the ground that its node has.</summary>
public sealed class BlobShadow : Component, IEveryFrame
{
    private const float FadeSeconds = 0.7f;

    private GroundMark? _mark;
    private float _opacity; // as the template has it
    private bool _isStatic;

    /// <summary>Shows while this is set and the component enabled.</summary>
    [Stored]
    public bool IsEnable
    {
        get;
        set
        {
            field = value;
            Show();
        }
    } = true;

    /// <summary>Its owner has fallen and moves no more. It fades then, or it would outlast a body that sinks away.</summary>
    public bool IsStatic
    {
        get => _isStatic;
        set
        {
            _isStatic = value;
            if (!value)
                _mark?.Color = _mark.Color with { A = _opacity };
        }
    }

    protected override void OnCreated()
    {
        _mark = Node.Get<GroundMark>();
        _opacity = _mark?.Color.A ?? 0;
        Show();
    }

    protected override void OnEnabled() => Show();

    protected override void OnDisabled() => Show();

    public void EveryFrame()
    {
        if (_isStatic && _mark is { } mark && !BattleStopwatch.IsPaused)
            mark.Color = mark.Color with { A = MathF.Max(mark.Color.A - _opacity * Clock.Delta / FadeSeconds, 0) };
    }

    private void Show() => _mark?.Enabled = IsEnable && Enabled;
}
