/*
 * Carries the state of one mouse or finger to the components that implement the interfaces below;
 * PointerRouter changes the same object from event to event, so a handler must copy what it wants
 * to keep.
 */
namespace Engine;

public sealed class PointerData
{
    public int Id;
    public Vector2 Position, Delta, PressPosition, Scroll;
    /// <summary>
    /// Pressed is still set while Released runs, but null by Clicked.
    /// </summary>
    public Node? Hit, Pressed, Dragged;
    public bool IsDragging;
    public Camera? Camera;
}

public interface IPointerEntered { void PointerEntered(PointerData p); }
public interface IPointerLeft { void PointerLeft(PointerData p); }
public interface IPressed { void Pressed(PointerData p); }
public interface IReleased { void Released(PointerData p); }
public interface IClicked { void Clicked(PointerData p); }
public interface IDragBegan { void DragBegan(PointerData p); }
public interface IDragged { void Dragged(PointerData p); }
public interface IDragEnded { void DragEnded(PointerData p); }
public interface IDropped { void Dropped(PointerData p); }
public interface IScrolled { void Scrolled(PointerData p); }

/// <summary>Lets pointers through its element and all below at some places.</summary>
public interface IPointerFilter { bool Takes(Vector2 screen, Camera? camera); }
