namespace Meridel;

/// <summary>Tells scripts the node of the camera that shows the interface.</summary>
public sealed class RootUICamera : Component
{
    public static Node? RootObject { get; private set; }

    protected override void OnCreated() => RootObject = Node;

    protected override void OnDestroyed()
    {
        if (RootObject == Node)
            RootObject = null;
    }
}
