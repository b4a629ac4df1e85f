using System.Runtime.CompilerServices;

namespace Engine.Tests;

/// <summary>A canvas over a screen of 1280 x 720, one unit a pixel, with a mouse to use it.</summary>
internal sealed class TestUi : IDisposable
{
    private readonly TestWorld _world = new();

    public TestUi()
    {
        Project.Current.Fonts = [Latin];
        Canvas = new Node("Canvas").Add<Canvas>();
        Canvas.FixedScale = 1;
        Router = Canvas.Node.Add<PointerRouter>();
        Frame();
    }

    public Canvas Canvas { get; }

    public PointerRouter Router { get; }

    public HeadlessFront Front => _world.Front;

    public Node Root => Canvas.Node;

    private static Font Latin { get; } = LoadLatin();

    public void Frame(int count = 1) => _world.Frame(count);

    public void ExpectError(string part) => _world.ExpectError(part);

    /// <summary>An element whose upper left corner lies so far from the parent's.</summary>
    public static UiRect Element(Node parent, float right, float down, float width, float height, string name = "Element")
    {
        var rect = new Node(name, parent).Add<UiRect>();
        rect.AnchorLow = rect.AnchorHigh = rect.Pivot = new Vector2(0, 1);
        rect.Place = new Vector2(right, -down);
        rect.Extra = new Vector2(width, height);
        return rect;
    }

    /// <summary>The same with a plain picture, which takes the pointer.</summary>
    public static T Element<T>(Node parent, float right, float down, float width, float height, string name = "Element")
        where T : Component, new()
    {
        var rect = Element(parent, right, down, width, height, name);
        if (!typeof(T).IsAssignableTo(typeof(UiShape)))
            rect.Node.Add<Picture>();

        return rect.Node.Add<T>();
    }

    /// <summary>Moves the mouse to a point seen from the screen's upper left corner.</summary>
    public void Point(float right, float down)
    {
        Front.Input.Mouse = new Vector2(right, 720 - down);
        Frame();
    }

    public void Press(float right, float down)
    {
        Front.Input.Mouse = new Vector2(right, 720 - down);
        Front.Input.Buttons[0] = true;
        Frame();
    }

    public void Lift()
    {
        Front.Input.Buttons[0] = false;
        Frame();
    }

    public void Click(float right, float down)
    {
        Press(right, down);
        Lift();
    }

    /// <summary>Presses keys together for one frame.</summary>
    public void Type(params Key[] keys)
    {
        foreach (var key in keys)
            Front.Input.Keys[(int)key] = true;

        Frame();
        foreach (var key in keys)
            Front.Input.Keys[(int)key] = false;

        Frame();
    }

    public void Type(string text)
    {
        Front.Input.Typed = text;
        Frame();
    }

    public void Dispose() => _world.Dispose();

    private static Font LoadLatin([CallerFilePath] string here = "") => Font.FromFile(
        "latin", File.ReadAllBytes(Path.Combine(Path.GetDirectoryName(here)!, "../../../content/font/game/font_latin_text.ttf")));
}
