/*
 * Collects its node's children when created and shows them once a base on their half gets a skin,
 * which the static event tells it until it is destroyed.
 */
namespace Meridel;

/// <summary>Its children appear on the half whose base gets a skin.</summary>
public sealed class ShowSceneMesh : Component
{
    private readonly List<Node> childList = []; // not shown yet

    protected override void OnCreated()
    {
        CreateSkinEvent.createSkinOjbectEvent += ShowObject;
        for (var i = 0; i < Node.ChildCount; i++)
            childList.Add(Node.Child(i));
    }

    protected override void OnDestroyed() => CreateSkinEvent.createSkinOjbectEvent -= ShowObject;

    public void ShowObject(int playerID, Vector3 basePosition)
    {
        // Runs backwards because RemoveAt shifts the later entries. A child destroyed meanwhile
        // leaves the list too, and Show ignores it.
        for (var i = childList.Count - 1; i >= 0; i--)
        {
            var child = childList[i];
            if (child.Exists() && !CreateSkinEvent.IsOnHalfOf(basePosition, child))
                continue;

            childList.RemoveAt(i);
            Show(child);
        }
    }

    public void Show(Node? go) => go.OrNull()?.Active = true;
}
