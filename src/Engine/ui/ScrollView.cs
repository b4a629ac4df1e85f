namespace Engine;

public enum ScrollKind { Free, Elastic, Clamped }

public class ScrollView : Component
{
    public UiRect? Content, View;
    public bool Horizontal, Vertical, Inertia = true;
    public ScrollKind Kind = ScrollKind.Elastic;
    public Vector2 Position { get => throw null!; set => throw null!; }
    public Signal<Vector2> Changed { get; } = new();
    public event Action? Moved;
    private void RaiseMoved() => Moved?.Invoke();
}
