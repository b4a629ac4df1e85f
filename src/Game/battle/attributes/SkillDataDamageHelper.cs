namespace Meridel;

/// <summary>Turns a row of "stateeffect" into its effects: load the row, then set it on a unit.</summary>
public static class SkillDataDamageHelper
{
    public const int EFFECT_MAX_LEVEL = 8;

    public static readonly int[] m_aEffectId = new int[EFFECT_MAX_LEVEL];
    public static readonly int[] m_aEffectLevel = new int[EFFECT_MAX_LEVEL];

    public static void LoadEffectData(SSkillDataDamage cData)
    {
        for (var i = 0; i < EFFECT_MAX_LEVEL; i++)
            (m_aEffectId[i], m_aEffectLevel[i]) = cData.Effect(i + 1);
    }

    /// <summary>The state is both origin and buff of each effect.</summary>
    public static void SetEffectData(
        Agent cAgent, byte releaserPlayer, short releaserUnitId, int fromObjectId, int nStateId,
        float fTime, EffectSource eFromsource, EffectFlag eBuffflag)
    {
        // An effect can reach a script, which may add another state before this one is through.
        Span<int> ids = stackalloc int[EFFECT_MAX_LEVEL];
        Span<int> levels = stackalloc int[EFFECT_MAX_LEVEL];
        m_aEffectId.CopyTo(ids);
        m_aEffectLevel.CopyTo(levels);

        // It may also shake this state off, or a layer of it: then the rest must not follow.
        var buffs = cAgent.AttributeEffect._buffManager;
        var timesTakenBack = buffs.GetBuff(nStateId)?.TimesTakenBack;
        for (var i = 0; i < EFFECT_MAX_LEVEL && ids[i] >= 1; i++)
        {
            if (buffs.GetBuff(nStateId)?.TimesTakenBack != timesTakenBack)
                return;

            cAgent.AttributeEffect.DoUseEffect(
                releaserPlayer, releaserUnitId, nStateId, ids[i], levels[i], nStateId, fTime, eFromsource, eBuffflag);
        }
    }
}
