namespace Meridel;

/// <summary>Tells scripts the node of the camera that shows the battle.</summary>
public sealed class RootGameCamera : Component
{
    public static Node? RootObject { get; private set; }

    protected override void OnCreated() => RootObject = Node;

    protected override void OnDestroyed()
    {
        if (RootObject == Node)
            RootObject = null;
    }
}
