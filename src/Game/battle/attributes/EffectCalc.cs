namespace Meridel;

/// <summary>How the value of an effect follows from its level.</summary>
public static class EffectCalc
{
    /// <summary>Formula 0 gives a share; the others give an amount.</summary>
    public static float CalcEffectValue(int formulaType, int effectLevel, float c0, EffectType effectType)
    {
        var value = formulaType switch
        {
            0 or 2 => effectLevel * c0,
            1 or < -1 => 0,
            _ => effectLevel,
        };
        return formulaType != 0 && AttributeUtility.IsDropDecimalEffect(effectType) ? Mathfx.Round(value) : value;
    }

    public static float CalcEffectValue(int nEffectId, int effectLevel) =>
        RowOf(nEffectId) is { } row ? CalcEffectValue(row.CalcType, effectLevel, row.param1, (EffectType)row.EffectNo) : 0;

    internal static SEffectData? RowOf(int effectId) =>
        (SEffectData?)CTableDataMng.GetDataByRow(ENUM_TABLE_TYPE.ENUM_TABLE_SKILL_EFFECT, effectId);
}
