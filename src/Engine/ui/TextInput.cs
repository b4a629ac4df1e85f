namespace Engine;

public enum InputKind { Plain, Integer, Password }

public class TextInput : Control
{
    [Stored] public string Text { get => throw null!; set => throw null!; }
    public Label? Label, Hint;
    public int Limit = 4096;
    public InputKind Kind;
    public bool ManyLines;
    public Signal<string> Changed { get; } = new();
    public Signal<string> Ended { get; } = new();
}
