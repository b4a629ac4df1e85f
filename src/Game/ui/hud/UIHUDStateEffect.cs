namespace Meridel;

/// <summary>The icons of a unit's statuses in a row. The newest stands at the right; the oldest slide out at the left.</summary>
public sealed class UIHUDStateEffect : Component, IEveryFrame
{
    private const int ShortestName = 3; // tables have "0" or "-1" for none

    public Agent? agent;

    /// <summary>In units of the canvas: a second, and from icon to icon.</summary>
    public float speed = 75, cellWidth = 45;

    private readonly List<Icon> effectList = []; // the oldest first
    private readonly List<Icon> _onTheirWay = [];
    private readonly List<Icon> _spares = []; // in a fight the same statuses come and go all the time
    private int _unitId;
    private float width;

    protected override void OnCreated() => width = Node.Get<UiRect>()?.Area.Width ?? 0;

    protected override void OnDisabled() => Reset();

    protected override void OnDestroyed()
    {
        foreach (var icon in _spares)
            icon.Node?.Destroy();
    }

    public void Add(int nBuffId, Agent? agent)
    {
        var unit = agent?.Unit is null ? null : agent;
        if (unit != this.agent || unit?.UnitId != _unitId)
            Reset();

        this.agent = unit;
        if (unit is null || IconOf(nBuffId) is not { } template)
            return;

        _unitId = unit.UnitId;
        if (TakeSpare(nBuffId) is { } spare)
        {
            Show(spare);
            return;
        }

        var icon = new Icon(nBuffId, template);
        _onTheirWay.Add(icon);
        NewPool.UIEffect?.BuildObj(template, OnIconBuilt, icon);
    }

    /// <summary>All icons of the status, also those that have not arrived yet.</summary>
    public void Delete(int nBuffId)
    {
        Remove(_onTheirWay, nBuffId);
        Remove(effectList, nBuffId);
        ReCalPosition(isAdd: false);
    }

    public void Reset()
    {
        foreach (var icon in effectList)
            PutAside(icon);

        effectList.Clear();
        _onTheirWay.Clear();
    }

    /// <summary>Gives each icon the place that it slides to; a new one is there at once.</summary>
    public void ReCalPosition(bool isAdd)
    {
        // Up to three stand around the middle.
        var count = effectList.Count;
        var last = Math.Min(count - 1, 2) / 2f;
        for (var i = 0; i < count; i++)
            effectList[i].TargetX = cellWidth * (last - (count - 1 - i));

        if (isAdd && effectList is [.., var newest])
            newest.Node!.LocalPosition = new Vector3(newest.TargetX, 0, 0);
    }

    public void EveryFrame()
    {
        if (agent is null)
            Reset();

        var most = speed * Clock.Delta;
        foreach (var icon in effectList)
        {
            var node = icon.Node!;
            var x = node.LocalPosition.X;
            if (x != icon.TargetX)
            {
                x = Math.Clamp(icon.TargetX, x - most, x + most);
                node.LocalPosition = new Vector3(x, 0, 0);
            }

            node.Active = x > -width / 2;
        }
    }

    /// <summary>The template of a status's icon, if it has one.</summary>
    internal static string? IconOf(int status) =>
        TableTool.GetSkillDataDamage(status)?.StatusEffectUIName is { Length: >= ShortestName } name ? name : null;

    private void OnIconBuilt(EngineObject? built, object? param, LGObject? logic)
    {
        var icon = (Icon)param!;
        var isWanted = _onTheirWay.Remove(icon) && this.Exists();
        if (!isWanted || built is not Node node)
        {
            built?.Destroy();
            return;
        }

        node.Name = $"{icon.Template}_{icon.Status}";
        icon.Node = node;
        Show(icon);
    }

    private void Show(Icon icon)
    {
        RootUIHUD.PutBelow(Node, icon.Node!, isLast: true).Active = true;
        effectList.Add(icon);
        ReCalPosition(isAdd: true);
    }

    private void PutAside(Icon icon)
    {
        if (!icon.Node.Exists())
            return;

        icon.Node.Active = false;
        icon.Node.SetParent(null, keepWorld: false);
        _spares.Add(icon);
    }

    private Icon? TakeSpare(int status)
    {
        foreach (var icon in _spares)
        {
            if (icon.Status == status && icon.Node.Exists() && _spares.Remove(icon))
                return icon;
        }

        return null;
    }

    private void Remove(List<Icon> icons, int status)
    {
        for (var i = icons.Count - 1; i >= 0; i--)
        {
            if (icons[i].Status != status)
                continue;

            PutAside(icons[i]);
            icons.RemoveAt(i);
        }
    }

    private sealed class Icon(int status, string template)
    {
        public readonly int Status = status;
        public readonly string Template = template;
        public Node? Node;
        public float TargetX;
    }
}
