namespace Meridel;

/// <summary>Tries the overlap test of <see cref="OBB"/> on two nodes, and logs what it says.</summary>
public sealed class CalculateController : Component, IEveryFrame
{
    private const float Period = 2; // seconds

    private OBB? obbA, obbB;
    private float time; // until the next test

    public Node? objATr, objBTr;

    public bool isCollision { get; private set; }

    /// <summary>Takes the boxes from the nodes; without one of these they stay as they were.</summary>
    public void SetOBB()
    {
        if (!objATr.Exists() || !objBTr.Exists())
        {
            Repo.LogError("objATr or objBTr is nil");
            return;
        }

        obbA = BoxOf(objATr);
        obbB = BoxOf(objBTr);
    }

    void IEveryFrame.EveryFrame()
    {
        time -= Clock.Delta;
        if (time > 0)
            return;

        time = Period;
        SetOBB();
        if (obbA is null || obbB is null)
            return;

        isCollision = obbA.isCollision(obbB);
        if (Repo.IsLog)
            Repo.Log("IsCollision :" + (isCollision ? "相交" : "不相交"));
    }

    protected override void OnStarted() => SetOBB();

    private static OBB BoxOf(Node node) =>
        new(new Vector2(node.Position.Z, node.Position.X), node.LocalScale.Z / 2, node.LocalScale.X / 2, node.Angles.Y);
}
