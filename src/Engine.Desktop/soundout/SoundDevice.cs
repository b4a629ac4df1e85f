namespace Engine.Desktop;

/// <summary>The device that opens with the first sound: that takes some 50 ms, for which the first picture does not wait.</summary>
internal sealed class SoundDevice : ISoundOutput, IDisposable
{
    private RaylibSound? _device;
    private SilentOutput? _silence;

    public int Rate => RaylibSound.UsedRate;

    public void Start(Action<float[]> fill)
    {
        if (_silence is null)
            _device ??= RaylibSound.TryOpen();

        if (_device is not null)
            _device.Start(fill);
        else
            (_silence ??= new SilentOutput()).Start(fill);
    }

    public void Dispose()
    {
        _device?.Dispose();
        _silence?.Dispose();
    }
}
