namespace Meridel;

/// <summary>A grudge against one unit.</summary>
public sealed class SHateOject : NewObject
{
    public float fValue;
    public Agent? agent;
    /// <summary>It has been passed on to others.</summary>
    public bool isPullHate;

    /// <summary>The life of the unit that earned it: its object may come back as another unit, even a friend.</summary>
    internal int Life;

    internal bool IsCurrent => agent.Exists() && agent!.Life == Life;

    public override void Init() => Clear();

    public override void Clear()
    {
        fValue = 0;
        agent = null;
        isPullHate = false;
    }
}

/// <summary>Whom a unit hates, and how much. Only scripts feed it and act on it.</summary>
public sealed class CHateList(Agent? owner)
{
    private const float WorthPassingOn = 5;
    private const float SameValue = 0.0001f;

    private static readonly NewObjectPool<SHateOject> Spares = new(100);

    public Agent? OwerAgent = owner;
    public readonly List<SHateOject> HateList = [];

    /// <summary>A unit that is listed already keeps its value.</summary>
    public void FirstAddHateIntoRange(Agent? aTarget, float fValue)
    {
        if (aTarget is null)
            return;

        var index = IndexOf(aTarget);
        if (index >= 0 && HateList[index].IsCurrent)
            return;

        DelHateValue(aTarget); // an entry for an earlier life of its object
        var entry = Spares.GetObject();
        entry.agent = aTarget;
        entry.Life = aTarget.Life;
        entry.fValue = fValue;
        HateList.Add(entry);
    }

    /// <summary>Hate does not grow, unless a script replaces this.</summary>
    public void AddHateValue(Agent? aArracker, float vHateValue) { }

    public void DelHateValue(Agent? aArracker)
    {
        var index = IndexOf(aArracker);
        if (index < 0)
            return;

        Spares.ReturnObject(HateList[index]);
        HateList.RemoveAt(index);
    }

    /// <summary>Sorts the list, the most hated first.</summary>
    public void RefreshHate() => HateList.Sort(ResetSort);

    public int ResetSort(SHateOject sL, SHateOject sR) => sR.fValue.CompareTo(sL.fValue);

    public bool IsEmpty() => HateList.Count == 0;

    public Agent? GetAttackTarget() => GetAttackTargetByDis(float.PositiveInfinity);

    /// <summary>The most hated living unit within this squared distance; of equals the nearer.</summary>
    public Agent? GetAttackTargetByDis(float fDisSqr)
    {
        if (OwerAgent is null)
            return null;

        Agent? best = null;
        var bestValue = 0f;
        var bestDistance = 0f;
        foreach (var entry in HateList)
        {
            if (!entry.IsCurrent || !entry.agent!.IsAlive)
                continue;

            var distance = TargetManager.SqrDistanceToBody(OwerAgent, entry.agent);
            var isNearerEqual = distance < bestDistance && MathF.Abs(entry.fValue - bestValue) < SameValue;
            if (distance > fDisSqr || !(entry.fValue > bestValue || isNearerEqual))
                continue;

            best = entry.agent;
            bestValue = entry.fValue;
            bestDistance = distance;
        }

        return best;
    }

    /// <summary>Passes each strong grudge on to these units, once and as a weak one.</summary>
    public void SetPullHate(List<Agent>? targetList)
    {
        if (targetList is null)
            return;

        for (var i = 0; i < HateList.Count; i++)
        {
            var entry = HateList[i];
            if (entry.fValue < WorthPassingOn || entry.isPullHate || !entry.IsCurrent)
                continue;

            entry.isPullHate = true;
            for (var k = 0; k < targetList.Count; k++)
                targetList[k]?.FirstAddHateIntoRange(entry.agent!, 1);
        }
    }

    public void ClearHate()
    {
        foreach (var entry in HateList)
            Spares.ReturnObject(entry);

        HateList.Clear();
    }

    public void Release()
    {
        ClearHate();
        OwerAgent = null;
    }

    private int IndexOf(Agent? unit)
    {
        for (var i = 0; i < HateList.Count; i++)
        {
            if (HateList[i].agent == unit)
                return i;
        }

        return -1;
    }
}
