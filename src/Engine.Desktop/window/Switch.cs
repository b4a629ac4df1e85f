namespace Engine.Desktop;

/// <summary>
/// A key or button as the frames see it. Each frame gets one change at most: a tap between two frames is not lost,
/// and quick ones do not run together.
/// </summary>
internal struct Switch
{
    private bool _isDown, _isShownDown;
    private int _changes; // that no frame has seen

    /// <summary>True when this is a change.</summary>
    public bool Follow(bool isDown)
    {
        if (isDown == _isDown)
            return false;

        _isDown = isDown;
        _changes++;
        return true;
    }

    /// <summary>Went down, and is up again.</summary>
    public void Tap()
    {
        if (!_isDown)
            _changes += 2;
    }

    public bool NextFrame()
    {
        if (_changes > 0)
        {
            _changes--;
            _isShownDown = !_isShownDown;
        }

        return _isShownDown;
    }
}
