namespace Engine;

public class Toggle : Control
{
    [Stored] public bool IsOn { get => throw null!; set => throw null!; }
    public UiShape? Check;
    public Node? Group;
    public Signal<bool> Changed { get; } = new();
}
