namespace Engine;

/// <summary>What an element asks of the layout above it. Zero leaves the size to its text, its own layout or its rectangle.</summary>
public sealed class LayoutItem : Component, ILayoutSettings
{
    private (Vector2, Vector2, Vector2, bool) _seen;

    public Vector2 Min, Preferred;

    /// <summary>Its share of the room that is left.</summary>
    public Vector2 Flexible;

    /// <summary>It takes no cell and stays where it is.</summary>
    public bool Ignore;

    internal static bool IsIgnored(Node node) => node.Get<LayoutItem>() is { IsRunning: true, Ignore: true };

    void ILayoutSettings.Check()
    {
        var now = (Min, Preferred, Flexible, Ignore);
        if (now == _seen)
            return;

        _seen = now;
        Tell();
    }

    internal override void Entered()
    {
        Layouts.Watch(this);
        Tell();
    }

    internal override void Left()
    {
        Layouts.Leave(this);
        Tell();
    }

    private void Tell()
    {
        Node.Parent?.Get<Layout>()?.ForgetCells();
        Layouts.Mark(Node.Get<UiRect>());
    }
}
