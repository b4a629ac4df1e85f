namespace Meridel;

/// <summary>Scrolls a vertical view to a place, and tells when one of its elements leaves a band of the screen or is back.</summary>
public sealed class UIScrollControl : Component, IEveryFrame
{
    public delegate void VoidDelegate(bool outside);

    private const float CloseEnough = 0.01f;

    private bool isChange;
    private float oldPosition, newPosition, _changeTime, _startTime;
    private bool _callbackhavebeen; // told to be outside
    private UiRect? obj;
    private Vector2 _vector2; // the band's upper and lower limit, as world y

    public ScrollView? _scrollView;
    public VoidDelegate? callback;

    private ScrollView? View => _scrollView ??= Node.Get<ScrollView>();

    public static UIScrollControl? Get(Node? go) => go.OrNull()?.Get<UIScrollControl>();

    /// <param name="position">1 is the top, 0 the bottom.</param>
    /// <param name="time">Seconds.</param>
    public void ChangeScrollPosition(float position, float time)
    {
        if (View is not { } view)
            return;

        isChange = true;
        oldPosition = view.Position.Y;
        newPosition = position;
        _changeTime = time;
        _startTime = Clock.Now;
    }

    void IEveryFrame.EveryFrame()
    {
        if (!isChange || View is not { } view)
            return;

        var share = _changeTime > 0 ? Math.Clamp((Clock.Now - _startTime) / _changeTime, 0, 1) : 1;
        var position = float.Lerp(oldPosition, newPosition, share);
        isChange = MathF.Abs(position - newPosition) > CloseEnough;
        view.Position = view.Position with { Y = isChange ? position : newPosition };
    }

    /// <summary>Watches an element while the view moves, in place of the one before.</summary>
    /// <param name="band">The upper and the lower limit, as world y.</param>
    public void IncludeShowObj(UiRect? obj, Vector2 band)
    {
        this.obj = obj;
        _vector2 = band;
        View?.Changed.Remove(IsShow);
        View?.Changed.Add(IsShow);
    }

    /// <summary>All that scripts have added to the view, not only the watch.</summary>
    public void RemoveListeners() => View?.Changed.Clear();

    /// <summary>Tells of each crossing once.</summary>
    public void IsShow(Vector2 value)
    {
        if (!obj.Exists() || callback is null)
            return;

        var y = obj!.Node.Position.Y;
        var isOutside = y > _vector2.X || y < _vector2.Y;
        if (isOutside == _callbackhavebeen)
            return;

        _callbackhavebeen = isOutside;
        callback(isOutside);
    }
}
