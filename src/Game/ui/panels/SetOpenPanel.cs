namespace Meridel;

/// <summary>Makes a panel one of those that the Back key closes. It hides open panels of lower priority.</summary>
public sealed class SetOpenPanel : Component
{
    /// <summary>The first is the highest; None takes no part.</summary>
    public enum PanelOrderPriority { One, Two, Three, None }

    public PanelOrderPriority order = PanelOrderPriority.None;

    /// <summary>Its script says when it is open.</summary>
    public bool specialPanel;

    private int _openings; // each has a place among the open panels

    /// <summary>Raised when a panel opens: its order, and the panel.</summary>
    public static event Action<int, Node>? OpenPanel;

    public void ShowPanel(bool value)
    {
        if (value)
            Open();
        else
            Close();
    }

    protected override void OnEnabled()
    {
        if (!specialPanel)
            Open();
    }

    protected override void OnDisabled()
    {
        if (!specialPanel)
            Close();
    }

    protected override void OnDestroyed() => CloseForGood();

    private void CloseForGood()
    {
        while (_openings > 0)
            Close();
    }

    private void Open()
    {
        AndroidEvent.Instance.AddOpenPanel(Node);
        OpenPanel?.Invoke((int)order, Node);
        OpenPanel += GiveWay;
        _openings++;
    }

    private void Close()
    {
        AndroidEvent.Instance.DelOpenPanel(Node);
        OpenPanel -= GiveWay;
        _openings = Math.Max(0, _openings - 1);
    }

    // Hidden panels do not come back by themselves.
    private void GiveWay(int opened, Node panel)
    {
        const int None = (int)PanelOrderPriority.None;

        // One that was never active is not told of its end.
        if (!this.Exists())
        {
            CloseForGood();
            return;
        }

        if (opened == None || order == PanelOrderPriority.None || (int)order <= opened || !Node.ActiveInTree)
            return;

        if (Repo.IsUI)
            Repo.Log($"Hide {Name} older: {order} open: {opened}");

        Node.Active = false;
    }
}
