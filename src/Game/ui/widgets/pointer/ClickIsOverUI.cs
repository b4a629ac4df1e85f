namespace Meridel;

/// <summary>Whether a pointer is over the interface, so that a tap on it does not reach the map.</summary>
public sealed class ClickIsOverUI
{
    private readonly List<Node> m_cRaycastResults = [];

    public static ClickIsOverUI Instance { get; } = new();

    public bool IsPointerOverUIObject() => IsHit(Input.Pointer, null);

    public bool IsPointerOverUIObject(Canvas? canvas, Vector2 screenPosition)
    {
        if (canvas.Exists())
            return IsHit(screenPosition, canvas);

        if (Repo.IsLog)
            Repo.Log("canvas is null");

        return false;
    }

    /// <param name="fingerId">-1 is the mouse. It counts only while a control is selected.</param>
    public bool IsPointerOverUIGameObject(int fingerId) =>
        PointerRouter.Current is { Selected: not null } router && router.IsOverUi(fingerId);

    private bool IsHit(Vector2 position, Canvas? canvas)
    {
        if (PointerRouter.Current is not { } router)
        {
            if (Repo.IsLog)
                Repo.Log("current is null");

            return false;
        }

        m_cRaycastResults.Clear();
        router.HitAll(position, m_cRaycastResults, canvas);
        return m_cRaycastResults.Count > 0;
    }
}
