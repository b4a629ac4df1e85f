namespace Meridel;

/// <summary>Blocks the cells under its volume while it is on. The volume itself is there only while the grid looks at its cells.</summary>
public class DynamicGridObstacleEx : Component
{
    public bool m_updateErosion;

    private Volume? m_cCollider;
    private Bounds m_cPreBounds; // where it blocks
    private Action<PathGrid>? _onUpdating, _onUpdated;
    private bool _isEnding;

    protected override void OnCreated()
    {
        m_cCollider = Node.Get<Volume>();
        if (m_cCollider is null)
            Repo.LogError("You need to attach a Collider to DynamicGridObstacleEx!");
    }

    protected override void OnEnabled()
    {
        if (m_cCollider is null)
            return;

        m_cCollider.Enabled = true;
        m_cPreBounds = m_cCollider.Bounds;
        DoUpdateGraphs(m_cPreBounds);
    }

    protected override void OnDisabled()
    {
        if (m_cCollider is null)
            return;

        StopListening();
        m_cCollider.Enabled = false;
        DoUpdateGraphs(m_cPreBounds);
        m_cPreBounds = m_cCollider.Bounds;
    }

    protected override void OnDestroyed()
    {
        _isEnding = true;
        StopListening();
        if (m_cCollider is not null)
            DoUpdateGraphs(m_cPreBounds);
    }

    protected virtual void DoUpdateGraphs(Bounds cBounds)
    {
        if (PathGrid.Active is not { } grid)
            return;

        grid.RequestUpdate(cBounds, m_updateErosion);
        if (_isEnding)
            return;

        StopListening();
        PathGrid.Updated += _onUpdated ??= OnFinishUpdateGraphs;
    }

    protected virtual void OnFinishUpdateGraphs(PathGrid cScript)
    {
        StopListening();
        m_cCollider?.Enabled = false;
        if (IsRunning)
            PathGrid.Updating += _onUpdating ??= TakePart;

        if (Repo.IsLog)
            Repo.Log(Name + " update graphs finished!");
    }

    /// <summary>
    /// Whoever stops or starts beside it has the cells looked at again. One that has moved since blocks no new cells:
    /// nobody would free them.
    /// </summary>
    private void TakePart(PathGrid grid)
    {
        StopListening();
        m_cCollider!.Enabled = m_cCollider.Bounds == m_cPreBounds;
        PathGrid.Updated += _onUpdated;
    }

    private void StopListening()
    {
        PathGrid.Updating -= _onUpdating;
        PathGrid.Updated -= _onUpdated;
    }
}
