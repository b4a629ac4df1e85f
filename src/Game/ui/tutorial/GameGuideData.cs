namespace Meridel;

/// <summary>What the tutorial waits for. Its script puts its own functions here; null switches one off.</summary>
public sealed class GameGuideData
{
    public Action<Node?>? clickUICallBack = _ => { };
    public Action? click3dCallBack = () => { };
    public Action? dragUICallBack = () => { };
    public Action? dragScreenCallBack = () => { };
    public Action? moveCameraCallBack = () => { };
    public Action? baseBuildHalfHpCallBack = () => { };
    public Action? baseDeathCallBack = () => { };

    public static GameGuideData Instance { get; } = new();

    /// <summary>A hand card is selected.</summary>
    public bool IsSelectCard { get; set; }

    /// <summary>The tutorial holds the camera.</summary>
    public bool GuideLockCamera { get; set; }

    /// <param name="speed">Metres per fixed step.</param>
    public void MoveCamera(Vector3 targetPos, float speed) => ZoomCam.Instance?.SetMovePos(targetPos, speed);

    public void LockCamera(bool value)
    {
        GuideLockCamera = value;
        ZoomCam.Instance?.CanDrag = !value;
    }

    /// <summary>The marker on the ground, so far along z from the front line of player 0. None outside a battle.</summary>
    public Node? GetDisplayGuidePosition(float distance) => BattleSelectPanel.Instance?.DisplayGuidePorjector(distance);

    public void ClickUICallBack(Node? go) => clickUICallBack?.Invoke(go);
    public void Click3DCallBack() => click3dCallBack?.Invoke();
    public void DragUICallBack() => dragUICallBack?.Invoke();
    public void DragScreenCallBack() => dragScreenCallBack?.Invoke();
    public void MoveCameraCallBack() => moveCameraCallBack?.Invoke();
    public void BaseBuildHalfHpCallBack() => baseBuildHalfHpCallBack?.Invoke();
}
