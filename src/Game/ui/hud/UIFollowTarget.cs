namespace Meridel;

/// <summary>Keeps a piece of a HUD over its unit, and hides it when the unit dies.</summary>
public sealed class UIFollowTarget : Component, IEveryFrame
{
    /// <summary>None: the main camera.</summary>
    public Camera? gameCamera;

    private Node? agentTr, targetTr;
    private Agent? agent;
    private Camera? uiCamera;
    private UiRect? rectTransform;
    private Vector3 offsetPosition;

    /// <param name="targetTr">Says how high above the unit the piece stands, together with the offset.</param>
    public void Init(Node? agentTr, Agent? agent, Node? targetTr, Camera? uiCamera, Vector3 offsetPosition)
    {
        this.agentTr = agentTr;
        this.agent = agent;
        this.targetTr = targetTr;
        this.uiCamera = uiCamera;
        this.offsetPosition = offsetPosition;
        rectTransform = Node.Get<UiRect>();
        CalculatePostion();
    }

    protected override void OnCreated() => CalculatePostion();

    public void EveryFrame() => CalculatePostion();

    public void CalculatePostion()
    {
        gameCamera = gameCamera.OrNull() ?? Camera.Main;
        if (gameCamera is null || !uiCamera.Exists() || !agentTr.Exists() || !targetTr.Exists() || !agent.Exists() || !agent.IsAlive)
        {
            Node.Active = false;
            return;
        }

        var followed = agentTr.Position with { Y = targetTr.Position.Y + offsetPosition.Y };
        var onScreen = gameCamera.ToScreen(followed).AsVector2();
        if (rectTransform is not null && rectTransform.ToPlane(onScreen, uiCamera, out var place))
            Node.Position = place; // also where the unit stands still: another size of the window moves the canvas
    }
}
