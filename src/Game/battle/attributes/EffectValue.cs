namespace Meridel;

/// <summary>One attribute of a unit: total = base × (1 + all shares) + all amounts. What exceeds the base is the bonus.</summary>
public sealed class EffectValue
{
    internal float _baseValue;
    internal float _addValue;

    // Values are worked out in one layer, number 0; so each sum is one number.
    private float _calcAddData;
    private float _calcMultiData;

    /// <summary>Forgets all effects; the base stays.</summary>
    public void InitEffectValue() => _calcAddData = _calcMultiData = _addValue = 0;

    public void ChangeCalcAddData(float changeData, int layer)
    {
        if (IsLayer(layer))
            _calcAddData += changeData;
    }

    public void ChangeCalcMultiData(float changeData, int layer)
    {
        if (IsLayer(layer))
            _calcMultiData += changeData;
    }

    /// <summary>Sets the bonus, until it is worked out again.</summary>
    public void ChangeAddValue(float changeValue) => _addValue = changeValue;

    public void ChangeBaseValue(float changeValue)
    {
        _baseValue = changeValue;
        CalcAddValue();
    }

    public void CalcAddValue() => _addValue = CalcAddValue(_baseValue);

    /// <summary>The bonus that the effects would give to this base.</summary>
    public float CalcAddValue(float baseValue) => (_calcMultiData + 1) * baseValue + _calcAddData - baseValue;

    public float CalcAddValueByMaxLayer(float baseValue, int maxLayer) => CalcAddValue(baseValue);

    public float GetCalcDataByMaxLayer(bool isAdd, int maxLayer) => isAdd ? _calcAddData : _calcMultiData;

    public float GetBaseValue() => _baseValue;

    public float GetAddValue() => _addValue;

    internal void Clear() => _calcAddData = _calcMultiData = _baseValue = _addValue = 0;

    private static bool IsLayer(int layer)
    {
        if (layer is >= 0 and < AttributeConfig.MaxEffectValueLayer)
            return true;

        Repo.Warn("Invalid effect level.");
        return false;
    }
}
