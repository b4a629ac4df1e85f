using Mode = Meridel.EffectExecuteMode;

namespace Meridel;

// Carrying one effect out, and taking it back. Scripts hear of every change and may end states in answer. So an effect
// belongs to its buff before it changes anything, and is out of use before it is taken back: nothing counts twice.
public sealed partial class EffectManager
{
    /// <param name="isForce">Also when it has time left.</param>
    public bool UndoEffect(Effect? effect, float elapsedTime, bool isForce)
    {
        if (effect is null || effect.ExecuteMode == Mode.Invalid)
            return false;

        if (effect.ExecuteMode is < Mode.Single or > Mode.SingleForever)
        {
            Repo.LogError("Invalid execute mode.");
            return false;
        }

        if (!isForce && effect.IsValid())
            return false;

        var isMulti = effect.ExecuteMode == Mode.MultiTime;
        if (!isMulti && !effect.HaveEffectFlag(EffectFlag.Beused))
            return false;

        var (id, level) = (effect.EffectId, effect.EffectLevel); // the answer may return it to the pool
        effect.ExecuteMode = Mode.Invalid;
        owner._buffManager.UnRegisterEffect(effect.BuffId, effect);
        if (isMulti)
            HandOver(effect, isUndo: true);
        else
            ChangeOnce(effect, isUndo: true);

        owner.OnEffectChange(id, level, isAdd: false);
        return true;
    }

    private void DoUseEffect(Effect effect, float elapsedTime)
    {
        if (effect.ExecuteMode == Mode.Invalid)
            return;

        WorkOutValue(effect);
        var isFirst = !effect.HaveEffectFlag(EffectFlag.Beused);
        if (isFirst)
        {
            effect.SetEffectFlag(EffectFlag.Beused);
            owner._buffManager.RegisterEffect(effect.BuffId, effect);
        }

        switch (effect.ExecuteMode)
        {
            case Mode.Single or Mode.SingleTime or Mode.SingleForever:
                DealSingleEffect(effect, elapsedTime, isFirst);
                break;
            case Mode.MultiTime or Mode.MultiForever:
                DealMultiEffect(effect, elapsedTime);
                break;
            default:
                Repo.LogError("Invalid execute mode.");
                return;
        }

        // In answer the unit may have thrown this very effect out.
        if (isFirst && effect.Manager == this && effect.ExecuteMode != Mode.Invalid)
            owner.OnEffectChange(effect.EffectId, effect.EffectLevel, isAdd: true);
    }

    private void WorkOutValue(Effect effect)
    {
        if (!effect.NeedDynamicCalcEffectValue())
        {
            effect.InitDesValue = effect.DesValue;
            return;
        }

        if (effect.HaveEffectFlag(EffectFlag.CalcedValue))
            return;

        effect.InitDesValue = EffectCalc.CalcEffectValue(effect.FormulaId, effect.EffectLevel, effect.Param0, effect.EffectType);
        effect.DesValue = effect.InitDesValue * LayersOf(effect.BuffId);
        effect.SetEffectFlag(EffectFlag.CalcedValue);
    }

    private int LayersOf(int buffId)
    {
        if (owner._buffManager.GetBuff(buffId) is not { MaxLayer: >= 2 } buff)
            return 1;

        var limit = Math.Min(AttributeConfig.MaxBuffLayer, AttributeConfig.MaxBuffLayerConfig);
        return buff.MaxLayer <= limit && buff.Layer < buff.MaxLayer ? buff.Layer + 1 : 1;
    }

    private void DealSingleEffect(Effect effect, float elapsedTime, bool isFirst)
    {
        // Counting down stops at 0, for less than that means endless.
        if (effect.ExecuteMode == Mode.SingleTime && effect.EffectTime > 0)
            effect.EffectTime = MathF.Max(0, effect.EffectTime - elapsedTime);

        if (isFirst)
            ChangeOnce(effect, isUndo: false);
    }

    private void DealMultiEffect(Effect effect, float elapsedTime)
    {
        effect.PassTime += elapsedTime;
        effect.EffectTime -= elapsedTime;
        HandOver(effect, isUndo: false);
    }

    private void ChangeOnce(Effect effect, bool isUndo)
    {
        var change = isUndo ? -effect.DesValue : effect.DesValue;
        if (effect.HaveEffectFlag(EffectFlag.AttEffect))
            SetEffectValue(effect.EffectType, change, effect.HaveEffectFlag(EffectFlag.AttMulti), effect.CalcLayer, isUndo);
        else
            HandOver(effect, isUndo);
    }

    /// <summary>
    /// What changes no attribute sets a status, or is the unit's own affair (healing): that cannot be taken back,
    /// and is not done again for the layers that remain of a state.
    /// </summary>
    private void HandOver(Effect effect, bool isUndo)
    {
        if (AttributeUtility.IsStatusEffect(effect.EffectType))
            owner._statusManager.SetStatusByEffect(effect, isUndo);
        else if (!isUndo && !effect.HaveEffectFlag(EffectFlag.IsRemainder))
            owner.DealOtherEffect(effect, effect.DesValue, passTime: 0);
    }

    private void SetEffectValue(EffectType effectType, float changeValue, bool isMulti, int layer, bool isUndo)
    {
        if (!AttributeUtility.IsAttributeEffect(effectType))
            return;

        if (isMulti && MathF.Abs(changeValue) > AttributeConfig.MaxMulityChangeValue && Repo.IsLog)
            Repo.LogWarning("Multi Effect is too big");

        if (AttributeUtility.GetAvoidFloat(changeValue) == 0)
            return;

        var values = owner._effectValueManager;
        owner.OnBeforeChangeEffectValue(effectType, isBaseProp: false, isUndo);
        var oldValue = values.GetTotalValue(effectType);
        values.ChangeCalcData(effectType, isMulti, changeValue, layer);
        values.CalcAddValue(effectType);
        owner.OnAfterChangeEffectValue(effectType, oldValue, isBaseProp: false, isUndo);
    }
}
