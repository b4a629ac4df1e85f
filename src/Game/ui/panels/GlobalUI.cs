namespace Meridel;

/// <summary>Lets a part of the interface move along from scene to scene. While one loads it hangs nowhere.</summary>
public sealed class GlobalUI : Component
{
    protected override void OnStarted()
    {
        SceneManager.Instance.LoadSceneStartHandler += Detach;
        SceneManager.Instance.LoadSceneEndHandler += Attach;
    }

    protected override void OnDestroyed()
    {
        SceneManager.Instance.LoadSceneStartHandler -= Detach;
        SceneManager.Instance.LoadSceneEndHandler -= Attach;
    }

    private void Detach()
    {
        Node.SetParent(null);
        Node.KeepAcrossScenes();
    }

    private void Attach()
    {
        var root = SceneManager.Instance.EnteringScene switch
        {
            CityScene city => city.UICityScene,
            BattleScene battle => battle.UIBattleScene,
            _ => null,
        };

        if ((root.OrNull() ?? Canvas.First?.Node) is not { } target || IsOwn(target))
            return;

        Node.SetParent(target);
        if (Node.Get<UiRect>() is null)
            return;

        Node.LocalScale = Vector3.One;
        Node.LocalPosition = Vector3.Zero;
        Node.LocalRotation = Quaternion.Identity;
    }

    // In a scene without a canvas, the first one is its own.
    private bool IsOwn(Node? node) => node is not null && (node == Node || IsOwn(node.Parent));
}
