namespace Meridel;

// The searches. They differ in the shape that they cover; sides, relations and the order of results are the same for all.
// Each fills the caller's list anew. Of two units that are equally near, the later in that list is the nearest.
public sealed partial class AgentManager
{
    private const int DisguisedUnit = 4020;
    private const uint HidingStatuses =
        1u << (int)StatusType.EffectSwitchStatusCannotBeHit | 1u << (int)StatusType.EffectSwitchStatusCannotBeSearch;

    private readonly OBB _queryUsedObb_A = new(default, 0, 0, 0), _queryUsedObb_B = new(default, 0, 0, 0);

    private interface IShape
    {
        /// <summary>Metres from the centre within which the whole shape lies.</summary>
        float Reach { get; }

        /// <summary>A squared distance when the shape touches the unit.</summary>
        float? Touch(Agent unit);
    }

    public void QueryAgent(AgentQuery query, List<Agent> result, out Agent? nearestAgent)
    {
        nearestAgent = null;
        result.Clear();
        if (query.Operator is not { } searcher)
            return;

        var position = searcher.Position;
        var search = new Search(position, new Vector3(query.MaxDistance), searcher.Player?.Camp ?? searcher.Camp, query.RelationType)
        {
            Excluded = query.IncludeOperator ? null : searcher,
        };
        nearestAgent = Find(search, new Range(position, query.MaxSqrDistance), result);
        query.Clear();
    }

    /// <summary>Units whose surface is within the range; 0 sets no limit.</summary>
    public void QueryAgentByPos(Vector3 nSrcPos, float fFindRange, CampType selfCamp, RelationType findRelationType,
        List<Agent> result, out Agent? nearestAgent)
    {
        var search = new Search(nSrcPos, new Vector3(fFindRange), selfCamp, findRelationType);
        nearestAgent = Find(search, new Range(nSrcPos, fFindRange * fFindRange), result);
    }

    /// <summary>Units whose volume a circle touches.</summary>
    public void QueryAgentByCollider(Vector3 vSrcPos, float fFindRange, CampType selfCamp, RelationType findRelationType,
        List<Agent> result)
    {
        var search = new Search(vSrcPos, new Vector3(fFindRange), selfCamp, findRelationType);
        Find(search, new Circle(this, vSrcPos, fFindRange), result);
    }

    /// <summary>Units whose volume a rectangle touches. Width and height are half its size along x and z.</summary>
    public void QueryAgentByCollider(Vector3 vSrcPos, float fWidth, float fHeight, CampType selfCamp, RelationType findRelationType,
        List<Agent> result)
    {
        _queryUsedObb_A.Set(new Vector2(vSrcPos.Z, vSrcPos.X), fHeight, fWidth, 0);
        var search = new Search(vSrcPos, new Vector3(fWidth + 0.5f, 0, fHeight + 0.5f), selfCamp, findRelationType);
        Find(search, new Rectangle(this, vSrcPos, fWidth, fHeight), result);
    }

    /// <summary>Whether any search can find it.</summary>
    public bool IsEnableSearch(Agent beSearchAgent)
    {
        if (!beSearchAgent.IsAlive || !beSearchAgent.Node.ActiveInTree || beSearchAgent.GetObjectType() == TsObjType.CtItem)
            return false;

        if ((beSearchAgent._attributeEffect._statusManager._held & HidingStatuses) != 0)
            return false;

        if (beSearchAgent.ExcelId != DisguisedUnit)
            return true;

        Repo.LogError("Disguised unit can not be found ...");
        return false;
    }

    /// <summary>Whether a unit of that relation is what is sought. Neutral seeks any.</summary>
    public bool IsFindRelation(Agent beSearchAgent, CampType OperatorCamp, RelationType relation, RelationType findRelationType) =>
        findRelationType switch
        {
            RelationType.Neutral => true,
            RelationType.Opposed => relation == RelationType.Opposed && !beSearchAgent.InTruevulnerable,
            _ => relation == findRelationType,
        };

    private Agent? Find<TShape>(Search search, TShape shape, List<Agent> result) where TShape : struct, IShape
    {
        result.Clear();
        if (Room.Current is not { } room)
            return null;

        var nearest = new Nearest();
        if (search.Sought == RelationType.Neutral)
        {
            Filter(_allied, search, shape, result, ref nearest);
            Filter(_opposed, search, shape, result, ref nearest);
            return nearest.Unit;
        }

        // The friends of the local player's enemy are on the opposed side, and so are the enemies of anybody else.
        var isEnemy = room.LocalPlayer is { } local && RelationOf(search.Camp, local) == RelationType.Opposed;
        var seeksOpposedSide = search.Sought == (isEnemy ? RelationType.Allied : RelationType.Opposed);
        Filter(seeksOpposedSide ? _opposed : _allied, search, shape, result, ref nearest);
        return nearest.Unit;
    }

    private void Filter<TShape>(AgentSide side, Search search, TShape shape, List<Agent> result, ref Nearest nearest)
        where TShape : struct, IShape
    {
        var center = search.Center;
        var reach = shape.Reach;
        RoomPlayer? player = null; // a side's units are mostly one player's
        var relation = RelationType.Count;

        foreach (var unit in side.Candidates(new QuadTreeBounds(center, search.HalfSize * 2)))
        {
            // Most are too far away for a closer look.
            var node = unit.Node;
            var way = (node.Parent is null ? node.LocalPosition : node.Position) - center;
            var limit = reach + unit.Reach;
            if (way.X * way.X + way.Z * way.Z > limit * limit && unit.ExcelId != DisguisedUnit)
                continue;

            if (unit == search.Excluded || unit.Player is null || !IsEnableSearch(unit))
                continue;

            if (unit.Player != player)
            {
                player = unit.Player;
                relation = RelationOf(search.Camp, player);
            }

            if (!IsFindRelation(unit, search.Camp, relation, search.Sought) || shape.Touch(unit) is not { } sqrDistance)
                continue;

            result.Add(unit);
            if (sqrDistance <= nearest.SqrDistance)
                nearest = new Nearest { Unit = unit, SqrDistance = sqrDistance };
        }
    }

    private static RelationType RelationOf(CampType camp, RoomPlayer player) =>
        Room.Current!.RelationManager.GetRelation((int)camp, (int)player.Camp);

    /// <summary>Who asks for whom, and the box round the place.</summary>
    private readonly record struct Search(Vector3 Center, Vector3 HalfSize, CampType Camp, RelationType Sought)
    {
        public Agent? Excluded { get; init; }
    }

    private struct Nearest()
    {
        public Agent? Unit;
        public float SqrDistance = float.MaxValue;
    }

    /// <summary>To the surface of a unit; without a limit when the square is 0 or less.</summary>
    private readonly struct Range(Vector3 center, float maxSqrDistance) : IShape
    {
        private const float Rounding = 0.01f; // metres

        public float Reach => maxSqrDistance > 0 ? MathF.Sqrt(maxSqrDistance) + Rounding : float.PositiveInfinity;

        public float? Touch(Agent unit)
        {
            var way = GetTargetPos(center, unit) - center;
            var sqrDistance = way.X * way.X + way.Z * way.Z;
            return maxSqrDistance > 0 && sqrDistance > maxSqrDistance ? null : sqrDistance;
        }
    }

    // A volume need not lie round its unit's position, so these two rule nobody out beforehand.

    private readonly struct Circle(AgentManager registry, Vector3 center, float radius) : IShape
    {
        public float Reach => float.PositiveInfinity;

        public float? Touch(Agent unit)
        {
            var body = unit.Node.ToWorld(unit.ColliderCenter);
            var size = unit.ColliderSize;
            if (unit.BaseCollider is not BoxVolume)
                return Mathfx.SqrDistance(Mathfx.NodicalPos(body, center, size.X), center) <= radius * radius ? 0 : null;

            var seenFromBox = registry.TransformRelativePosition(body, unit.Node.Angles.Y, center);
            return registry.IsRectangleCircleIntersect(Vector3.Zero, size.X, size.Z, seenFromBox, radius) ? 0 : null;
        }
    }

    private readonly struct Rectangle(AgentManager registry, Vector3 center, float halfX, float halfZ) : IShape
    {
        public float Reach => float.PositiveInfinity;

        public float? Touch(Agent unit)
        {
            var body = unit.Node.ToWorld(unit.ColliderCenter);
            var size = unit.ColliderSize;
            if (unit.BaseCollider is not BoxVolume)
                return MathF.Abs(body.X - center.X) <= size.Z + halfX && MathF.Abs(body.Z - center.Z) <= size.X + halfZ ? 0 : null;

            // With z as the first coordinate, a yaw is the angle that these boxes count.
            registry._queryUsedObb_B.Set(new Vector2(body.Z, body.X), size.Z / 2, size.X / 2, unit.Node.Angles.Y);
            return registry._queryUsedObb_A.isCollision(registry._queryUsedObb_B) ? 0 : null;
        }
    }
}
