/*
 * Offers the scripts and the rest of the game one slice of PreloadPlan per method: units, skills,
 * a bullet, animations. Each call fills a new plan and either starts it or hands back its
 * enumerator, so a Build and its Wait share no object, only their arguments; give both the same
 * ones. The Wait methods read nothing of the room they are called on, and their enumerator does
 * its work as the caller steps through it. Null arguments go on to the plan unchecked.
 */
using System.Collections;

namespace Meridel;

// Names for the parts of a preload plan. Each "Build" starts the loads, and its "Wait" waits for the same list.
public sealed partial class Room
{
    public static void BuildPreloadNpcDataFromCallGroup(SCardCallGroupData? callGroupData) =>
        new PreloadPlan().Units(callGroupData).Start();

    public IEnumerator WaitPreloadNpcDataFromCallGroup(SCardCallGroupData? callGroupData) =>
        new PreloadPlan().Units(callGroupData).Await();

    public static void BuildPreloadNpcSkillEffectFromFromCallGroup(SCardCallGroupData? callGroupData) =>
        new PreloadPlan().Skills(callGroupData).Start();

    public IEnumerator WaitPreloadNpcSkillEffectFromFromCallGroup(SCardCallGroupData? callGroupData) =>
        new PreloadPlan().Skills(callGroupData).Await();

    public static void BuildPreloadNpcSkillEffectFromFromNpcData(SNPCData? npcData) =>
        new PreloadPlan().Skills(npcData).Start();

    public IEnumerator WaitPreloadNpcSkillEffectFromFromNpcData(SNPCData? npcData) =>
        new PreloadPlan().Skills(npcData).Await();

    /// <summary>
    /// The level is part of the choice here, so a Wait with the same skill but another level asks
    /// for a different plan.
    /// </summary>
    public static void BuildPreloadNpcSkillEffectFromSkillIdAndLevel(int skillId, int skillLevel) =>
        new PreloadPlan().Skill(skillId, skillLevel).Start();

    public IEnumerator WaitPreloadNpcSkillEffectFromSkillIdAndLevel(int skillId, int skillLevel) =>
        new PreloadPlan().Skill(skillId, skillLevel).Await();

    public static void BuildPreloadNpcSkillEffectFromSubSkillId(int subSkillId) =>
        new PreloadPlan().SubSkill(subSkillId).Start();

    public IEnumerator WaitPreloadNpcSkillEffectFromSubSkillId(int subSkillId) =>
        new PreloadPlan().SubSkill(subSkillId).Await();

    public static void BuildPreloadNpcSkillEffectFromBulletData(string? bulletName) =>
        new PreloadPlan().Bullet(bulletName).Start();

    public IEnumerator WaitPreloadNpcSkillEffectFromBulletData(string? bulletName) =>
        new PreloadPlan().Bullet(bulletName).Await();

    /// <summary>
    /// Which effects and sounds a clip plays is known only from the loaded templates. PreloadArmies
    /// therefore adds them after its first load; keep that order here and load the units before.
    /// </summary>
    public static void BuildPreloadNpcAnimationEffectAndAudioFromCallGroup(SCardCallGroupData? callGroupData) =>
        new PreloadPlan().Animations(callGroupData).Start();

    public IEnumerator WaitPreloadNpcAnimationEffectAndAudioFromCallGroup(SCardCallGroupData? callGroupData) =>
        new PreloadPlan().Animations(callGroupData).Await();

    public static void BuildPreloadNpcAnimationEffectAndAudioFromNpcData(SNPCData? npcData) =>
        new PreloadPlan().Animations(npcData).Start();

    public IEnumerator WaitPreloadNpcAnimationEffectAndAudioFromNpcData(SNPCData? npcData) =>
        new PreloadPlan().Animations(npcData).Await();

    public static void BuildPreloadNpcAnimationEffectAndAudioFromAnimExtend(AnimExtension? animExtension) =>
        new PreloadPlan().Animations(animExtension).Start();

    public IEnumerator WaitPreloadNpcAnimationEffectAndAudioFromAnimExtend(AnimExtension? animExtension) =>
        new PreloadPlan().Animations(animExtension).Await();

    /// <summary>
    /// Has no Wait of its own, so the caller gets nothing that tells when the loads are done.
    /// </summary>
    public static void BuildPreloadNpcAllResourceDataFromCallGroup(SCardCallGroupData? callGroupData) =>
        new PreloadPlan().UnitsWithSkills(callGroupData).Start();

    /// <summary>Builds an instance of each unit.</summary>
    public static void BuildPreloadNpcGameObjectFromCallGroup(
        SCardCallGroupData? callGroupData, ResCallBackHandle? hCB, object? paramObjs)
    {
        // A unit without a pool is skipped, with no callback from here. The others get the same
        // hCB and paramObjs: three units with pools make three BuildObj calls, which paramObjs
        // alone cannot tell apart.
        foreach (var unit in PreloadPlan.UnitsOf(callGroupData))
            RoomUnit.PoolOf(unit)?.BuildObj(unit.PrefabName, hCB, paramObjs);
    }
}
