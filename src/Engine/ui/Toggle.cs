namespace Engine;

/// <summary>On or off. Of those with the same group node one is on.</summary>
public class Toggle : Control, IClicked
{
    private bool _isOn;

    [Stored]
    public bool IsOn
    {
        get => _isOn;
        set
        {
            if (value == _isOn || IsDestroyed)
                return;

            _isOn = value;
            if (value && IsRunning && Group.Exists())
                SwitchOthersOff();

            Show();
            Changed.Raise(value);
        }
    }

    /// <summary>Shows only while it is on.</summary>
    public UiShape? Check;

    /// <summary>Any node; the toggles that name it switch each other off.</summary>
    public Node? Group;

    public Signal<bool> Changed { get; } = new();

    void IClicked.Clicked(PointerData p)
    {
        // The chosen one of a group stays so until another is.
        if (CanBeUsed && !(IsOn && Group.Exists()))
            IsOn = !IsOn;
    }

    internal override void Show()
    {
        base.Show();
        if (Check.Exists())
            Check.Enabled = _isOn;
    }

    private void SwitchOthersOff()
    {
        for (var i = 0; i < Running.Count; i++)
        {
            if (Running[i] is Toggle other && other != this && other.Group == Group)
                other.IsOn = false;
        }
    }
}
