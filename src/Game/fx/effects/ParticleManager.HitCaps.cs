namespace Meridel;

// A unit under fire must not vanish in sparks.
public static partial class ParticleManager
{
    // Names of templates ignore case.
    private static readonly Dictionary<string, CHitEffectCount> _HitEffectCount = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>No unit shows more hit effects of this name at once.</summary>
    public static void InitAddLimit(string szEffecName, byte yCount) =>
        _HitEffectCount[szEffecName] = new CHitEffectCount { MaxCount = yCount };

    /// <summary>Whether the unit may show one more. It is counted from now until the effect has ended or failed.</summary>
    public static bool AddHitEffect(string? strEffectName, int uUnitId) => CapOf(strEffectName)?.AddCount(uUnitId) ?? true;

    public static void RemoveHitEffect(string? strEffectName, int uUnitId) => CapOf(strEffectName)?.Remove(uUnitId);

    /// <summary>The caps themselves stay.</summary>
    public static void ClearHitEffectTotal()
    {
        foreach (var cap in _HitEffectCount.Values)
            cap.Clear();
    }

    private static CHitEffectCount? CapOf(string? name) =>
        name is not null && _HitEffectCount.TryGetValue(name, out var cap) ? cap : null;
}

/// <summary>How many effects of one name each unit shows.</summary>
public sealed class CHitEffectCount
{
    public byte MaxCount;

    private readonly Dictionary<int, int> _TotalArray = []; // by unit id

    public bool AddCount(int uUnitId)
    {
        _TotalArray.TryGetValue(uUnitId, out var count);
        if (count >= MaxCount)
            return false;

        _TotalArray[uUnitId] = count + 1;
        return true;
    }

    public void Remove(int uUnitId)
    {
        if (_TotalArray.Remove(uUnitId, out var count) && count > 1)
            _TotalArray[uUnitId] = count - 1;
    }

    public void Clear() => _TotalArray.Clear();
}
