namespace Engine;

/// <summary>Hands the mouse and the fingers to the interface. One in the loaded scenes, or none.</summary>
public sealed class PointerRouter : Component
{
    /// <summary>Pixels from the press to where a drag begins.</summary>
    internal const float DragDistance = 10;

    private static readonly RunningList<PointerRouter> Running = [];

    private readonly List<Pointer> _pointers = [], _spare = [];
    private Node? _selected;

    /// <summary>A mouse or finger, and what it does.</summary>
    private sealed class Pointer
    {
        public readonly PointerData Data = new();

        /// <summary>The hit node and all above it.</summary>
        public List<Node> Over = [], WasOver = [];
        public bool IsDown;
    }

    public static PointerRouter? Current => Running.Count > 0 ? Running[0] : null;

    /// <summary>The control that was pressed last, which also gets the keys. A press beside all controls clears it.</summary>
    public Node? Selected
    {
        get => _selected is { IsDestroyed: false, ActiveInTree: true } ? _selected : null;
        set => _selected = value;
    }

    /// <summary>All elements at a point of the screen, the uppermost first.</summary>
    public void HitAll(Vector2 screen, List<Node> into, Canvas? only = null) => PointerHits.Find(screen, into, only);

    /// <summary>-1 is the mouse, fingers count from 0.</summary>
    public bool IsOverUi(int pointerId)
    {
        foreach (var pointer in _pointers)
        {
            if (pointer.Data.Id == pointerId)
                return pointer.Data.Hit is not null;
        }

        return false;
    }

    internal static void Reset() => Running.Clear();

    internal override IRunningList ListedIn => Running;

    internal override void Left()
    {
        _pointers.Clear();
        _selected = null;
    }

    internal void Frame()
    {
        for (var i = 0; i < Input.TouchCount; i++)
        {
            var touch = Input.GetTouch(i);
            if (touch.Id == Input.PinchId)
                continue; // it serves the scene, not the buttons at its place

            var pointer = Find(touch.Id);
            Move(pointer, touch.Position);
            if (touch.Phase == TouchPhase.Began)
                Press(pointer);
            else if (pointer.IsDown)
                Drag(pointer);

            if (touch.Phase == TouchPhase.Ended)
            {
                if (pointer.IsDown)
                    Lift(pointer);

                if (touch.Id != Input.MouseId)
                    Forget(pointer);
            }
        }

        // At rest a mouse still points.
        if (Input.TouchCount == 0)
            Move(Find(Input.MouseId), Input.Pointer);

        if (Input.Wheel != 0)
            Scroll(Find(Input.MouseId));
    }

    private Pointer Find(int id)
    {
        foreach (var known in _pointers)
        {
            if (known.Data.Id == id)
                return known;
        }

        var pointer = _spare.Count > 0 ? _spare[^1] : new Pointer();
        _spare.Remove(pointer);
        pointer.Data.Id = id;
        pointer.Data.Position = Input.Pointer;
        _pointers.Add(pointer);
        return pointer;
    }

    private static void Move(Pointer pointer, Vector2 position)
    {
        var data = pointer.Data;
        data.Delta = position - data.Position;
        data.Position = position;

        var hit = PointerHits.First(position, out var camera);
        if (hit is not null && !pointer.IsDown)
            data.Camera = camera; // what is held goes on being seen by the same one

        SetHit(pointer, hit);
    }

    /// <summary>Tells all nodes that the pointer has left or reached.</summary>
    private static void SetHit(Pointer pointer, Node? hit)
    {
        if (hit == pointer.Data.Hit)
            return;

        pointer.Data.Hit = hit;
        (pointer.Over, pointer.WasOver) = (pointer.WasOver, pointer.Over);
        pointer.Over.Clear();
        for (var node = hit; node is not null; node = node.Parent)
            pointer.Over.Add(node);

        foreach (var node in pointer.WasOver)
        {
            if (!pointer.Over.Contains(node))
                Tell<IPointerLeft>(node, pointer, static (c, p) => c.PointerLeft(p));
        }

        for (var i = pointer.Over.Count - 1; i >= 0; i--)
        {
            if (!pointer.WasOver.Contains(pointer.Over[i]))
                Tell<IPointerEntered>(pointer.Over[i], pointer, static (c, p) => c.PointerEntered(p));
        }
    }

    private void Press(Pointer pointer)
    {
        var data = pointer.Data;
        pointer.IsDown = true;
        data.PressPosition = data.Position;
        data.Delta = Vector2.Zero;
        data.IsDragging = false;
        Selected = Nearest<Control>(data.Hit);

        data.Dragged = Nearest<IDragged>(data.Hit);
        data.Dragged?.Get<ScrollView>()?.Hold();
        data.Pressed = Nearest<IPressed>(data.Hit) ?? Nearest<IClicked>(data.Hit);
        Tell<IPressed>(data.Pressed, pointer, static (c, p) => c.Pressed(p));
    }

    private static void Drag(Pointer pointer)
    {
        var data = pointer.Data;
        if (data.Dragged is null)
            return;

        if (!data.IsDragging)
        {
            if (Vector2.Distance(data.Position, data.PressPosition) < DragDistance)
                return;

            data.IsDragging = true;
            Tell<IDragBegan>(data.Dragged, pointer, static (c, p) => c.DragBegan(p));

            // A finger that scrolls a list does not press the buttons on it.
            if (data.Pressed != data.Dragged)
                Release(pointer);
        }

        if (data.Delta != Vector2.Zero)
            Tell<IDragged>(data.Dragged, pointer, static (c, p) => c.Dragged(p));
    }

    private static void Lift(Pointer pointer)
    {
        pointer.IsDown = false;
        var data = pointer.Data;
        var pressed = data.Pressed;
        Release(pointer);
        if (pressed is not null && (pressed == Nearest<IClicked>(data.Hit) || HasShrunkAway(pressed, data)))
            Tell<IClicked>(pressed, pointer, static (c, p) => c.Clicked(p));
        else if (data.IsDragging)
            Tell<IDropped>(Nearest<IDropped>(data.Hit), pointer, static (c, p) => c.Dropped(p));

        if (data.IsDragging)
            Tell<IDragEnded>(data.Dragged, pointer, static (c, p) => c.DragEnded(p));

        data.IsDragging = false;
        data.Dragged = null;
    }

    /// <summary>A button that shrinks while it is held leaves a pointer at its edge on what lies behind.</summary>
    private static bool HasShrunkAway(Node pressed, PointerData data)
    {
        if (pressed != Nearest<IClicked>(pressed) || Vector2.Distance(data.Position, data.PressPosition) >= DragDistance)
            return false;

        var behind = pressed.Parent;
        while (behind is not null && behind != data.Hit)
            behind = behind.Parent;

        return behind == data.Hit;
    }

    /// <summary>A lifted finger is nowhere.</summary>
    private void Forget(Pointer pointer)
    {
        SetHit(pointer, null);
        _pointers.Remove(pointer);
        _spare.Add(pointer);
    }

    private static void Release(Pointer pointer)
    {
        Tell<IReleased>(pointer.Data.Pressed, pointer, static (c, p) => c.Released(p));
        pointer.Data.Pressed = null;
    }

    private static void Scroll(Pointer pointer)
    {
        pointer.Data.Scroll = new Vector2(0, Input.Wheel);
        Tell<IScrolled>(Nearest<IScrolled>(pointer.Data.Hit), pointer, static (c, p) => c.Scrolled(p));
        pointer.Data.Scroll = Vector2.Zero;
    }

    /// <summary>The nearest node from here upward with a running component that wants the event.</summary>
    private static Node? Nearest<T>(Node? from) where T : class
    {
        for (var node = from; node is not null; node = node.Parent)
        {
            var components = node.Components;
            for (var i = 0; i < components.Count; i++)
            {
                if (components[i] is { IsRunning: true } and T)
                    return node;
            }
        }

        return null;
    }

    /// <summary>Calls all running components of one node that want the event.</summary>
    private static void Tell<T>(Node? node, Pointer pointer, Action<T, PointerData> call) where T : class
    {
        if (node is null || node.IsDestroyed)
            return;

        // A panel that the last event opened has its start before its first event.
        World.Running.StartNew();
        var components = node.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is { IsRunning: true } and T wants)
                Guard.Call((call, wants, pointer.Data), static x => x.call(x.wants, x.Data));
        }
    }
}
