namespace Meridel;

public enum DirectionObj
{
    [AliasName("Left")] Left,
    [AliasName("Right")] Right,
}

/// <summary>Decoration that goes when the base of its half gets a skin.</summary>
public sealed class DestroySceneObject : Component
{
    /// <summary>For scripts.</summary>
    [UseAliasName] public DirectionObj directionObj;

    protected override void OnCreated() => CreateSkinEvent.createSkinOjbectEvent += DestroyObject;

    protected override void OnDestroyed() => CreateSkinEvent.createSkinOjbectEvent -= DestroyObject;

    public void DestroyObject(int playerID, Vector3 basePosition)
    {
        if (CreateSkinEvent.IsOnHalfOf(basePosition, Node))
            DestroySelf();
    }

    public void DestroySelf() => Node.Destroy();

    /// <summary>Scripts may let it listen to <see cref="CreateSkinEvent.hideSkinObjectEvent"/>.</summary>
    public void ShowSelf(int playerID, Vector3 basePosition)
    {
        if (playerID == 1 && Node.Position.Z < 0)
            Node.Active = CreateSkinEvent.showRight;
        else if (playerID == 0 && Node.Position.Z > 0)
            Node.Active = CreateSkinEvent.showLeft;
    }
}
