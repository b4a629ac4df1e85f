namespace Meridel;

// The unit as a body on the ground: its size, layers and pose, and the room that it takes from others.
public abstract partial class Agent : IContacts
{
    public const string LAYER_NAME_GROUND = "Ground";
    public const string LAYER_NAME_OBSTACLE = "Obstacle";
    public const string LAYER_NAME_PLAYER = "Player";
    public const string LAYER_NAME_MONSTER = "Monster";

    private const float PushPerStep = 0.1f; // metres

    // From the template: what others walk round. A box has a centre and a size, a capsule a radius and a height.
    public ObstacleShape _shape = ObstacleShape.Box;
    public Vector3 _center, _size;
    public float _radius, _height;

    /// <summary>From the template: where the surface of a round body is, for ranges and pushes.</summary>
    public float _collideRadius;

    /// <summary>Metres from its position within which all of its surface lies.</summary>
    internal float Reach;

    internal Volume? _baseCollider;

    private Vector3 _colliderCenter, _colliderSize;
    private float _softRadiusSq;

    // 0 until first asked for.
    private int m_nLayerMaskGround, m_nLayerMaskObstacle, m_nLayerMaskPlayer, m_nLayerMaskMonster;
    private int m_nLayerMaskPlayerMonster, m_nLayerMaskCurrent;

    private bool _isPusher;
    private readonly List<(Agent From, Vector3 Power)> _extrudePower = new(4);

    private BitGrid? _areaGrid;
    private readonly List<int> _areaGridIndexList = [];

    public ObstacleShape Shape => _shape;
    public Vector3 Center => _center;
    public Vector3 Size => _size;
    public float Radius => _radius;
    public float Height => _shape == ObstacleShape.Box ? _size.Y : _height;
    public float CollideRadius => _collideRadius;

    public Volume? BaseCollider => _baseCollider;
    public Vector3 ColliderCenter => _colliderCenter;

    /// <summary>In the world: the full size of a box, the radius of a round body along each axis.</summary>
    public Vector3 ColliderSize => _colliderSize;
    public float SoftRadiusSq => _softRadiusSq;

    public Vector3 Position
    {
        get => Node.Position;
        set => Node.Position = value;
    }

    public Quaternion Rotation
    {
        get => Node.Rotation;
        set
        {
            PreRotation();
            Node.Rotation = value;
            PostRotation();
        }
    }

    public Vector3 Forward => Node.Forward;
    public Vector3 Right => Node.Right;
    public Vector3 Up => Node.Up;

    public bool MoveableObject => _attributeBasic.MaxRunSpeed > float.Epsilon;
    public bool RotatableObject => _attributeBasic.MaxRotationSpeed > float.Epsilon;

    public int LayerMaskGround => KeptMask(ref m_nLayerMaskGround, LAYER_NAME_GROUND);
    public int LayerMaskObstacle => KeptMask(ref m_nLayerMaskObstacle, LAYER_NAME_OBSTACLE);
    public int LayerMaskPlayer => KeptMask(ref m_nLayerMaskPlayer, LAYER_NAME_PLAYER);
    public int LayerMaskMonster => KeptMask(ref m_nLayerMaskMonster, LAYER_NAME_MONSTER);
    public int LayerMaskPlayerMonster => KeptMask(ref m_nLayerMaskPlayerMonster, LAYER_NAME_PLAYER, LAYER_NAME_MONSTER);
    public int LayerMaskCurrent => m_nLayerMaskCurrent != 0 ? m_nLayerMaskCurrent : m_nLayerMaskCurrent = 1 << Node.Layer;

    public virtual void PreRotation() { }

    public virtual void PostRotation() { }

    /// <summary>Seconds for a turn by so many degrees.</summary>
    public float GetRotationTime(float angle) => RotatableObject ? MathF.Abs(angle) / _attributeBasic.MaxRotationSpeed : 0;

    /// <summary>Friends of the local player are "Player", his enemies "Monster".</summary>
    public void ChangeGameObjectTagAndLayer()
    {
        switch (GetRelationType())
        {
            case RelationType.Opposed: TakeSide(CGameObjectTag.TagMonster, LAYER_NAME_MONSTER); break;
            case RelationType.Allied: TakeSide(CGameObjectTag.TagPlayer, LAYER_NAME_PLAYER); break;
            default: m_nLayerMaskCurrent = LayerMaskPlayerMonster; break;
        }
    }

    /// <summary>It no longer walks, and hinders nobody.</summary>
    public void NavMeshResetPath() => _navGridAgent?.Enabled = false;

    /// <summary>It stops, and others walk round it.</summary>
    public void NavMeshCarve()
    {
        if (_navGridAgent is not { Enabled: true } walking)
            return;

        walking.Stop();
        walking.EnableObstacle(true);
    }

    public bool EnableNavMeshObstacleAtStart() => false;

    /// <summary>The first push from each unit counts until the next step.</summary>
    public void AddExtrude(Agent from, Vector3 power)
    {
        if (power != Vector3.Zero && IndexOfPush(from) < 0)
            _extrudePower.Add((from, power));
    }

    public void RemoveExtrude(Agent from)
    {
        if (IndexOfPush(from) is >= 0 and var index)
            _extrudePower.RemoveAt(index);
    }

    /// <summary>Uses up the pushes: one short move along the ground, however many and strong they are.</summary>
    public Vector3 CalculateExtrude()
    {
        var sum = Vector3.Zero;
        foreach (var (from, power) in _extrudePower)
        {
            if (from.IsAlive)
                sum += power;
        }

        _extrudePower.Clear();
        return Direction(sum with { Y = 0 }) * PushPerStep;
    }

    /// <summary>Puts the other unit on the nearest free ground.</summary>
    public void DealExtrudeEffect(Agent? other)
    {
        if (other?._navGridAgent is { } walking)
            other.Position = walking.GetNearestPoint(other.Position);
    }

    /// <summary>Till a building is complete it pushes nobody, and would enclose those on whom it is put.</summary>
    internal void FreeThoseWithin()
    {
        if (!IsBuild() || Room.Current is not { } room)
            return;

        foreach (var player in room.Players)
        {
            foreach (var entry in player.Units)
            {
                if (entry.Unit.Agent is { IsAlive: true, MoveableObject: true } other && Encloses(other.Position))
                    DealExtrudeEffect(other);
            }
        }
    }

    /// <summary>Cards may be dropped again where it stood.</summary>
    public void ClearAreaGridData()
    {
        foreach (var cell in _areaGridIndexList)
            _areaGrid![cell] = true;

        _areaGridIndexList.Clear();
        _areaGrid = null;
    }

    void IContacts.ContactBegan(Volume other) => Push(other);

    void IContacts.ContactStayed(Volume other) => Push(other);

    void IContacts.ContactEnded(Volume other)
    {
        if (AgentManager.Instance.FindAgentByID(other.Node.Id) is not { } unit)
            return;

        unit.RemoveExtrude(this);
        RemoveExtrude(unit);
    }

    private void InitializeCollider()
    {
        var scale = Node.WorldScale;
        _baseCollider = Node.Get<Volume>();
        _colliderCenter = _baseCollider?.Center ?? Vector3.Zero;
        if (_baseCollider is BoxVolume box)
        {
            _colliderSize = scale * box.Size;
            _softRadiusSq = _colliderSize.X * _colliderSize.X + _colliderSize.Z * _colliderSize.Z;
            Reach = MathF.Sqrt(_softRadiusSq) / 2;
        }
        else
        {
            var ownRadius = (_baseCollider as SphereVolume)?.Radius ?? (_baseCollider as CapsuleVolume)?.Radius ?? 0;
            var radius = ownRadius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z));
            _colliderSize = new Vector3(radius);
            _softRadiusSq = radius * radius;
            Reach = _collideRadius;
        }

        if (Node.Get<Body>() is null)
            Node.Add<Body>();
    }

    /// <summary>What it stands on would be most of its contacts, and it cares only for units and bullets.</summary>
    private void IgnoreGround() => _baseCollider?.IgnoredLayers = Layers.Mask(LAYER_NAME_GROUND, LAYER_NAME_OBSTACLE, "LineMask");

    private void TakeSide(string tag, string layer)
    {
        Node.Tag = tag;
        Node.Layer = Layers.Number(layer);
        m_nLayerMaskCurrent = Layers.Mask(layer);
    }

    private void Push(Volume volume)
    {
        if (volume.Node.Get<Agent>() is not { _isPusher: true, _startHasRun: true } other || !TakesPushes || !other.TakesPushes)
            return;

        var isBuilding = IsBuild();
        var isOtherBuilding = other.IsBuild();
        if (isBuilding && isOtherBuilding)
            return;

        // Bases and buildings stand firm; all others share the push. The other's push on this unit is its exact opposite.
        // Two on one spot, where a building may have set them, have no line between them: they part sideways.
        var isOnSameSpot = Mathfx.SqrDistance(Position, other.Position) == 0;
        var push = isOnSameSpot ? Right : AgentManager.GetExtrudePower(this, other);
        if (IsStockade() || (isBuilding && !other.IsStockade()))
        {
            other.AddExtrude(this, push);
        }
        else if (isOtherBuilding || other.IsStockade())
        {
            AddExtrude(other, -push);
        }
        else
        {
            other.AddExtrude(this, push / 2);
            AddExtrude(other, -push / 2);
        }
    }

    private bool Encloses(Vector3 point)
    {
        var offCenter = Vector3.Abs(Node.ToLocal(point) - _center);
        return offCenter.X < _size.X / 2 && offCenter.Z < _size.Z / 2;
    }

    private bool TakesPushes => _isBorned && !IsForUseSkill && IsAlive;

    private int IndexOfPush(Agent from)
    {
        var index = _extrudePower.Count - 1;
        while (index >= 0 && _extrudePower[index].From != from)
            index--;

        return index;
    }

    /// <summary>No card can be dropped on what does not move. A skill object has no body to be in the way.</summary>
    private void SetAreaGridData()
    {
        ClearAreaGridData();
        if (MoveableObject || IsForUseSkill || Room.Current?.StageConfig?.stageAreaConfig is not { AreaGridData: { } grid } area)
            return;

        var isRound = _shape == ObstacleShape.Capsule;
        var half = isRound ? new Vector3(_radius) : _size / 2;
        var place = BirthPos - (area.PlayCardBounds.Center - area.PlayCardBounds.Extents);
        var first = Vector3.Truncate((place - half) / area.AreaGridSize);
        var last = Vector3.Truncate((place + half) / area.AreaGridSize);
        var middle = (first + last) / 2;

        _areaGrid = grid;
        for (var row = Math.Max((int)first.Z, 0); row <= last.Z && row < area.AreaGridMaxRow; row++)
        {
            for (var column = Math.Max((int)first.X, 0); column <= last.X && column < area.AreaGridMaxCol; column++)
            {
                var fromMiddle = Vector2.Truncate(new Vector2(column - middle.X, row - middle.Z)) * area.AreaGridSize;
                if (!isRound || fromMiddle.Length() <= _radius)
                    BlockCell(grid, column + row * area.AreaGridMaxCol);
            }
        }
    }

    /// <summary>Only what was free is noted, and so only that is given back.</summary>
    private void BlockCell(BitGrid grid, int cell)
    {
        if (cell >= grid.Length || !grid[cell])
            return;

        grid[cell] = false;
        _areaGridIndexList.Add(cell);
    }

    private static int KeptMask(ref int mask, params ReadOnlySpan<string> layers) => mask != 0 ? mask : mask = Layers.Mask(layers);

    private static Vector3 Direction(Vector3 way) => Mathfx.NodicalPos(Vector3.Zero, way, 1);
}
