namespace Meridel;

/// <summary>Tells how long an element is held.</summary>
public abstract class PressTrigger : Component, IPressed, IReleased, IEveryFrame
{
    private float pressTotalTime, pressConTotalTime; // held so far, and since the last repetition
    private bool isDown, isPressLong;

    /// <summary>Seconds after which a press is a long one, and from one repetition to the next.</summary>
    public float pressTime = 0.2f, pressContinuousTime = 0.2f;

    public VoidDelegate? onLongPress, onUp;

    /// <summary>At the press and again and again while it lasts.</summary>
    public VoidDelegate? onLongContinuousPress;

    /// <summary>What is dragged is not held.</summary>
    private protected virtual bool IsDragged => false;

    public void Pressed(PointerData p)
    {
        isDown = true;
        pressConTotalTime = pressContinuousTime;
    }

    public void Released(PointerData p)
    {
        Forget();
        onUp?.Invoke(Node);
    }

    public void EveryFrame()
    {
        if (!isDown)
            return;

        if (IsDragged)
        {
            isPressLong = false;
            pressTotalTime = 0;
            return;
        }

        pressTotalTime += Clock.Delta;
        if (pressTotalTime >= pressTime && !isPressLong)
        {
            isPressLong = true;
            OnLongPress();
        }

        pressConTotalTime += Clock.Delta;
        if (isDown && pressConTotalTime >= pressContinuousTime)
        {
            pressConTotalTime = 0;
            OnLongContinuousPress();
        }
    }

    public virtual void OnLongPress() => onLongPress?.Invoke(Node);

    public virtual void OnLongContinuousPress() => onLongContinuousPress?.Invoke(Node);

    protected override void OnDisabled() => Forget();

    private void Forget()
    {
        isDown = isPressLong = false;
        pressTotalTime = 0;
    }
}
