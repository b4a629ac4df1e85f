namespace Engine;

/// <summary>Window, graphics card, sound device and input: all that the core asks of a machine.</summary>
public interface IFront : IDisposable
{
    Vector2 ScreenSize { get; }
    /// <summary>Nobody sees what is drawn.</summary>
    bool IsHidden => false;
    string Clipboard { get; set; }
    IGpu Gpu { get; }
    /// <summary>Null: no device.</summary>
    ISoundOutput? Sound { get; }
    void ReadInput(InputState into);
    /// <summary>False when there is no program for it.</summary>
    bool OpenLink(Uri link);
}

public interface ISoundOutput
{
    int Rate { get; }
    /// <summary>
    /// Asks for blocks of 10 ms, left and right in turn, on a thread of its own. A later call takes the place of the
    /// earlier one.
    /// </summary>
    void Start(Action<float[]> fill);
}
