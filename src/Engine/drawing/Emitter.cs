namespace Engine;

public enum EmitterShape { Point, Cone, Sphere }

public enum ParticleLook { Billboard, Upright, Flat, Stretched, Mesh }

/// <summary>
/// A particle system. It starts when it is activated and shoots along the z axis of its node.
/// Lengths are metres, times seconds of the game, angles degrees.
/// </summary>
public sealed partial class Emitter : Drawable
{
    private static readonly RunningList<Emitter> Active = [];
    private static int _room; // for more particles, as the graphics quality has it

    /// <summary>How long it emits, after the delay. A loop then begins anew without the delay.</summary>
    public float Duration = 1, Delay;
    public bool Loop;
    /// <summary>Particles per second.</summary>
    public float Rate;
    /// <summary>Pairs of time and number, besides the rate.</summary>
    public Vector2[] Bursts = [];
    /// <summary>The most that live at once.</summary>
    public int Cap = 1000;

    /// <summary>Off: no new particles; the others live on.</summary>
    public bool Emitting = true;

    private bool _playing, _paused;
    private float _due; // particles that the rate still owes

    /// <summary>Seconds since it began to play.</summary>
    public float Time { get; set; }

    public int Count { get; private set; }

    /// <summary>Has particles, or will have some.</summary>
    public bool IsAlive => Count > 0 || (_playing && Emitting);

    /// <summary>Goes on after a pause; else begins anew, unless it still plays.</summary>
    public void Play()
    {
        if (!_playing && !_paused)
        {
            _playing = true;
            Time = _due = 0;
        }

        _paused = false;
    }

    /// <summary>Holds everything until the next <see cref="Play"/>.</summary>
    public void Pause() => _paused = true;

    /// <summary>Emits no more; the particles live to their end.</summary>
    public void Stop() => _playing = _paused = false;

    internal static void AdvanceAll(float seconds)
    {
        _room = Quality.Particles;
        foreach (var emitter in Active)
            _room -= emitter.Count;

        foreach (var emitter in Active)
        {
            if (!emitter._paused)
            {
                emitter.MoveParticles(seconds);
                emitter.TurnParticles(seconds);
                emitter.Emit(seconds);
            }

            emitter._lastPlace = emitter.Node.Position;
        }
    }

    internal override IRunningList ListedIn => Active;

    internal override void Entered()
    {
        base.Entered();
        _random = (uint)Id * 2654435761 | 1;
        _lastPlace = null; // it may yet be put in its place
        Play();
    }

    internal override void Left()
    {
        base.Left();
        Stop();
        Count = 0;
    }

    private void Emit(float seconds)
    {
        if (!_playing)
            return;

        var length = MathF.Max(Duration, 0.001f);
        var from = MathF.Max(Time - Delay, 0);
        Time += seconds;
        var to = Time - Delay;
        if (to >= length && Loop)
        {
            EmitBetween(from, length);
            from = 0;
            to %= length;
            Time = Delay + to;
        }

        EmitBetween(from, MathF.Min(to, length));
        _playing = to < length;
    }

    private void EmitBetween(float from, float to)
    {
        if (!Emitting || to <= from)
            return;

        foreach (var burst in Bursts)
            if (burst.X >= from && burst.X < to)
                for (var i = 0; i < burst.Y; i++)
                    AddParticle(0);

        _due += Rate * (to - from);
        for (; _due >= 1; _due--)
            AddParticle(NextRandom());
    }
}
