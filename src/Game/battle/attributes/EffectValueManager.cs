namespace Meridel;

/// <summary>The attributes of one unit, by the kind of effect that changes them. One that was never touched reads 0.</summary>
public sealed class EffectValueManager
{
    // Made at their first change, and kept for the unit's next lives.
    private EffectValue?[] _effectValueList = new EffectValue?[(int)EffectType.DamageBlood30 + 1];

    /// <summary>Sets the base or the bonus.</summary>
    public void ChangeValue(EffectType effectType, bool isBase, float changeValue)
    {
        if (isBase)
            ToChange(effectType)?.ChangeBaseValue(changeValue);
        else
            ToChange(effectType)?.ChangeAddValue(changeValue);
    }

    /// <summary>Adds to the shares or the amounts; the bonus follows at CalcAddValue.</summary>
    public void ChangeCalcData(EffectType effectType, bool isMulti, float changeData, int layer)
    {
        if (isMulti)
            ToChange(effectType)?.ChangeCalcMultiData(changeData, layer);
        else
            ToChange(effectType)?.ChangeCalcAddData(changeData, layer);
    }

    public void CalcAddValue(EffectType effectType) => Find(effectType)?.CalcAddValue();

    public float GetValue(EffectType effectType, bool isBase)
    {
        if (FindReadable(effectType) is not { } value)
            return 0;

        return isBase ? value._baseValue : value._addValue;
    }

    public float GetTotalValue(EffectType effectType) =>
        FindReadable(effectType) is { } value ? value._baseValue + value._addValue : 0;

    public float CalcAddValue(EffectType effectType, float baseValue) => Find(effectType)?.CalcAddValue(baseValue) ?? 0;

    public float CalcAddValueByMaxLayer(EffectType effectType, float baseValue, int maxLayer) =>
        Find(effectType)?.CalcAddValueByMaxLayer(baseValue, maxLayer) ?? 0;

    public float GetCalcDataByMaxLayer(EffectType effectType, bool isAdd, int maxLayer) =>
        Find(effectType)?.GetCalcDataByMaxLayer(isAdd, maxLayer) ?? 0;

    /// <summary>Forgets all effects, and the attributes that have no base to speak of.</summary>
    public void InitEffectValue()
    {
        foreach (var value in _effectValueList)
        {
            if (value is not null && MathF.Abs(value._baseValue) < 0.001f)
                value.Clear();
            else
                value?.InitEffectValue();
        }
    }

    public void Clear()
    {
        foreach (var value in _effectValueList)
            value?.Clear();
    }

    public void Release() => _effectValueList = [];

    private EffectValue? Find(EffectType effectType)
    {
        if ((uint)effectType < _effectValueList.Length)
            return _effectValueList[(int)effectType];

        if (!AttributeUtility.IsAttributeEffect(effectType))
            Repo.LogError("Invalid AttrEffect.");

        return null;
    }

    private EffectValue? FindReadable(EffectType effectType)
    {
        if (!AttributeUtility.IsOnlyCalcEffect(effectType))
            return Find(effectType);

        Repo.LogError("Cannot Get OnlyCalcEffect Value.");
        return null;
    }

    private EffectValue? ToChange(EffectType effectType)
    {
        if (effectType < 0 || !AttributeUtility.IsAttributeEffect(effectType))
        {
            Repo.LogError("Invalid effect type.");
            return null;
        }

        // Tables may bring kinds of their own, for scripts to read.
        var index = (int)effectType;
        if (index >= _effectValueList.Length)
            Array.Resize(ref _effectValueList, index + 1);

        return _effectValueList[index] ??= new EffectValue();
    }
}
