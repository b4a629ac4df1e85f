namespace Meridel;

/// <summary>
/// A unit that stays where it is built. Its body, fence and base stand free from its birth to its death,
/// so that they keep still while it turns to aim.
/// </summary>
public class AgentBuilding : Agent
{
    // From the template; any may be missing.
    public Node? _buildingBody, _buildingFence, _buildingBase;

    private Quaternion _buildingBaseRotation;
    private Vector3 _buildingBasePosition;

    /// <summary>The parts that it has, and where the template puts them.</summary>
    private readonly List<(Node Node, Vector3 Position, Quaternion Rotation)> _parts = [];

    public Node? BuildingBody => _buildingBody;
    public Node? BuildingFence => _buildingFence;
    public Node? BuildingBase => _buildingBase;

    /// <summary>The base shows together with the body.</summary>
    public bool BuildingBodyVisible
    {
        get => _buildingBody is { Active: true };
        set
        {
            _buildingBody?.Active = value;
            _buildingBase?.Active = value;
        }
    }

    public bool BuildingFenceVisible
    {
        get => _buildingFence is { Active: true };
        set => _buildingFence?.Active = value;
    }

    public override TsAIType GetAIType() => TsAIType.CAIBuilding;

    public override void AddHateValue(Agent attacker, float value, HateFromOrigin origin) => HateList.AddHateValue(attacker, value);

    public override void PreRotation()
    {
        if (_buildingBase is null)
            return;

        _buildingBaseRotation = _buildingBase.Rotation;
        _buildingBasePosition = _buildingBase.Position;
    }

    public override void PostRotation()
    {
        _buildingBase?.Rotation = _buildingBaseRotation;
        _buildingBase?.Position = _buildingBasePosition;
    }

    public override void BreakChildObj()
    {
        if (!IsAlive)
            return;

        foreach (var part in _parts)
            part.Node.SetParent(null);
    }

    public override void CompChildObj()
    {
        foreach (var part in _parts)
            part.Node.SetParent(Node);

        GlobalFun.CombinObj(Node, _buildingBase);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var part in (ReadOnlySpan<Node?>)[_buildingBody, _buildingFence, _buildingBase])
        {
            if (part is not null)
                _parts.Add((part, Node.ToLocal(part.Position), Quaternion.Conjugate(Node.Rotation) * part.Rotation));
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();

        // They were gathered as they stood at the last death, whichever way the unit was aiming.
        foreach (var (part, position, rotation) in _parts)
        {
            part.Position = Node.ToWorld(position);
            part.Rotation = Node.Rotation * rotation;
        }
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        foreach (var part in _parts)
        {
            if (part.Node.Parent is null)
                part.Node.Destroy();
        }
    }
}
