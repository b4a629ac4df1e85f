using static Meridel.AgentActionGoTo;

namespace Meridel;

/// <summary>Units that follow a master in formation. The formation is the one for as many as he has.</summary>
public static class Hireling
{
    /// <summary>Puts a hireling in its master's last place, or takes it out and lets the others close ranks.</summary>
    public static void RestHirelingPos(Agent? hAgent, bool Del)
    {
        if (hAgent?.Master?.HirelingList is not { } hirelings)
            return;

        if (!Del)
        {
            hirelings.Add(hAgent);
            hAgent.HirelingPos = (byte)hirelings.Count;
            return;
        }

        hirelings.Remove(hAgent);
        for (var i = 0; i < hirelings.Count; i++)
            hirelings[i]?.HirelingPos = (byte)(i + 1);
    }

    /// <summary>Its place in the world. The vector stays zero when the formation has none for it.</summary>
    public static void GenerateSentryPos(Agent? hirelingAgent, ref Vector3 vec3)
    {
        if (hirelingAgent?.Master is not { } master)
            return;

        HirelingParam.GetPos(master.HirelingList.Count, hirelingAgent.HirelingPos, ref vec3);
        if (vec3 == Vector3.Zero)
            return;

        // Small ones keep closer.
        var scale = hirelingAgent.SoftRadiusSq switch { < 0.36f => 0.25f, < 1 => 0.5f, _ => 1 };
        var turned = Vector3.Transform(vec3 with { Y = 0 } * scale, master.Rotation);

        // The table counts backwards and to the left.
        vec3 = master.Position + new Vector3(-turned.X, turned.Y, -turned.Z);
    }

    /// <summary>True when it has to walk to its place; the blackboard then tells where and how fast.</summary>
    public static bool DealFollowType(Agent? hirelingAgent)
    {
        var place = Vector3.Zero;
        GenerateSentryPos(hirelingAgent, ref place);
        if (hirelingAgent is null || place == Vector3.Zero)
            return false;

        var sqrDistance = Mathfx.SqrDistance(hirelingAgent.Position, place);
        if (sqrDistance > HirelingParam.PetExpressRangeSq)
        {
            hirelingAgent.Position = place;
            hirelingAgent.WorldState.SetWsProperty(PropKey.Follow, false);
            return false;
        }

        var isFighting = hirelingAgent.WorldState.Is(PropKey.AttackTarget);
        if (sqrDistance < HirelingParam.PetFormRangeSq || (isFighting && sqrDistance < HirelingParam.PetFightRangeSq))
            return false;

        hirelingAgent.BlackBoard.FollowType = PaceAt(sqrDistance);
        hirelingAgent.BlackBoard.DesiredPosition = place;
        return true;
    }

    private static EFollwType PaceAt(float sqrDistance)
    {
        if (sqrDistance > HirelingParam.PetFastRangeSq)
            return EFollwType.Speedup;

        return sqrDistance > HirelingParam.PetFormRangeRunSq ? EFollwType.Goto : EFollwType.Speeddown;
    }
}
