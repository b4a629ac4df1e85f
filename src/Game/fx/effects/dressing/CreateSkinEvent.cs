namespace Meridel;

public delegate void CreateSkinHandler(int playerID, Vector3 basePosition);

/// <summary>Tells the decoration of a stage that a base has got a skin.</summary>
public static class CreateSkinEvent
{
    /// <summary>What <see cref="DestroySceneObject.ShowSelf"/> makes of the half above z 0, and of the one below.</summary>
    public static bool showLeft = true, showRight = true;

    public static event CreateSkinHandler? createSkinOjbectEvent, hideSkinObjectEvent;

    public static void CallDestroy(int playerID, Vector3 basePosition) => createSkinOjbectEvent?.Invoke(playerID, basePosition);

    public static void Hide(int playerID, Vector3 basePosition) => hideSkinObjectEvent?.Invoke(playerID, basePosition);

    /// <summary>The halves meet at z 0. Outside of a battle nothing belongs to a base.</summary>
    internal static bool IsOnHalfOf(Vector3 basePosition, Node decoration) =>
        Room.Current is not null && decoration.Position.Z > 0 == basePosition.Z > 0;
}
