namespace Meridel;

/// <summary>Touches anywhere on the screen, as plain events. Who listens reads the pointer himself.</summary>
public sealed class InputManager
{
    public static InputManager Instance { get; } = new();

    // The results are not used; scripts and panels share the form.
    public event Func<bool>? TouchDown;
    public event Func<bool>? TouchUp;
    public event Func<bool>? TouchMove;

    public void Startup()
    {
        Gestures.Pressed += OnPressScreen;
        Gestures.Dragged += OnDragScreen;
    }

    public void Shutdown() { }

    private void OnPressScreen(Node? go, bool state) => (state ? TouchDown : TouchUp)?.Invoke();

    private void OnDragScreen(Node? go, Vector2 delta) => TouchMove?.Invoke();
}
