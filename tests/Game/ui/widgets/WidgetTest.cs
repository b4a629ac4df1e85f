namespace Game.Tests;

/// <summary>A canvas over the whole screen of the running game, one unit a pixel, and a mouse to use it.</summary>
public abstract class WidgetTest : TestGame
{
    protected WidgetTest()
    {
        Root = new Node("Canvas");
        Root.Add<Canvas>().FixedScale = 1;
        Root.Add<PointerRouter>();
        Frame(10); // clicks of the test before are long past
    }

    protected Node Root { get; }

    public override void Dispose()
    {
        Lift();
        Root.DestroyNow();
        Frame();
        base.Dispose();
    }

    /// <summary>An element whose upper left corner lies so far from the parent's.</summary>
    protected static Node Element(Node parent, float right, float down, float width, float height)
    {
        var node = new Node("Element", parent);
        var rect = node.Add<UiRect>();
        rect.AnchorLow = rect.AnchorHigh = rect.Pivot = new Vector2(0, 1);
        rect.Place = new Vector2(right, -down);
        rect.Extra = new Vector2(width, height);
        return node;
    }

    /// <summary>A square of 100 that takes the pointer.</summary>
    protected Node Square(float right, float down)
    {
        var node = Element(Root, right, down, 100, 100);
        node.Add<Picture>();
        return node;
    }

    /// <summary>Presses the middle of an element.</summary>
    protected static void Press(Node element)
    {
        var area = element.Get<UiRect>()!.Area;
        var middle = element.ToWorld(new Vector3(area.X + area.Width / 2, area.Y + area.Height / 2, 0));
        Front.Input.Mouse = new Vector2(middle.X, middle.Y);
        Front.Input.Buttons[0] = true;
        Frame();
    }

    protected static void Lift()
    {
        Front.Input.Buttons[0] = false;
        Frame();
    }

    protected static void Click(Node element)
    {
        Press(element);
        Lift();
    }
}
