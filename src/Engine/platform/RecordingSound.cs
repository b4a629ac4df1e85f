namespace Engine;

/// <summary>A sound device that plays as long as the frames say, so that positions and ends depend on no clock.</summary>
public sealed class RecordingSound : ISoundOutput
{
    private const float BlockLength = 0.01f;

    private readonly float[] _block = new float[2 * 480];
    private Action<float[]>? _fill;
    private float _due;

    public int Rate => 48000;

    /// <summary>Takes all that is played from now on, left and right in turn. Null records nothing.</summary>
    public List<float>? Tape { get; set; }

    public void Start(Action<float[]> fill) => _fill = fill;

    /// <summary>Plays on without a frame. Less than a block of 10 ms waits for the next call.</summary>
    public void Play(float seconds)
    {
        // Half a sample of tolerance: a hundredth second has no exact number.
        for (_due += seconds; _due > BlockLength - 1e-5f; _due -= BlockLength)
        {
            _fill?.Invoke(_block);
            Tape?.AddRange(_block);
        }
    }
}
