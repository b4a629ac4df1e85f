namespace Engine;

public class Slider : Control
{
    [Stored] public float Value { get => throw null!; set => throw null!; }
    public float Min, Max = 1;
    public bool Whole;
    public int Direction;
    public UiRect? Bar, Handle;
    public Signal<float> Changed { get; } = new();
}

public class ScrollBar : Control
{
    [Stored] public float Value { get => throw null!; set => throw null!; }
    [Stored] public float Size { get => throw null!; set => throw null!; }
    public Signal<float> Changed { get; } = new();
}
