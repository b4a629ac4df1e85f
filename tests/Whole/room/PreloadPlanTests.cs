/*
 * Checks which effects, sounds and templates are loaded ahead for skills, units and animations.
 * PreloadPlan collects the items, following a skill to its bullets and on to the bullets these
 * create; the last tests go through the Room functions that scripts call to start a preload and to
 * wait for it. The table rows and bullets written by the constructor contain dead ends and a
 * circle on purpose.
 */
namespace Whole.Tests;

public sealed class PreloadPlanTests : RoomTest
{
    public PreloadPlanTests()
    {
        // "missing" has no definition and must be skipped. Shell and splinter create each other,
        // so the walk has to stop at a bullet it has already seen.
        Own.Bullet("shell", """
            { "MovingEffectName": "fly", "AutoDieEffectName": "fade", "TrailEffectName": "trail",
              "UnitBeHitEffectObj": { "EffctObjName": "hit", "BuildingEffctObjName": "dust" },
              "AttackCreateBulletName": "missing", "DieCreateBulletName": "splinter" }
            """);
        Own.Bullet("splinter",
            """{ "MovingEffectName": "spin", "TrailEffectName": "never", "DieCreateBulletName": "shell" }""");
        Own.Row("subskill", 9001, like: -1, ("BulletName3", "shell"));
        // Level n uses column n - 1: level 10 finds the sub-skill in IDSkillSub9, level 1 finds
        // -1, and 0 and 11 lie outside the columns.
        Own.Row("skill", 9001, like: -1, ("IDSkillSub0", -1), ("IDSkillSub9", 9001));
    }

    /// <summary>
    /// The trail of the splinter is left out because another bullet lets it loose; only the first
    /// bullet's trail counts.
    /// </summary>
    [Theory]
    [InlineData(10, "fly hit dust fade trail spin")]
    [InlineData(1, "")]
    [InlineData(0, "")]
    [InlineData(11, "")]
    public void A_skill_needs_the_effects_of_its_bullets_and_of_those_they_let_loose(int level, string names) =>
        Assert.Equal(names, Names(new PreloadPlan().Skill(9001, level)));

    [Fact]
    public void A_group_needs_each_of_its_units_once_and_from_its_own_pool()
    {
        // -1 is an empty place, 7777 has no unit row, and the second 101 adds nothing, so two
        // items remain.
        Own.Row("callgroup", 9001, like: -1,
            ("NPCID1", 131), ("NPCID2", -1), ("NPCID3", 101), ("NPCID4", 7777), ("NPCID8", 101));

        var plan = new PreloadPlan().Units(TableTool.GetCardCallGroupData(9001));

        Assert.Equal([Preload.Template(NewPool.Buildings, "watchtower"), Preload.Template(NewPool.Npc, "pikeman")], plan.Items);
    }

    [Fact]
    public void A_clip_event_needs_what_its_type_plays_and_all_its_sounds()
    {
        // PlayAudio needs its audio prefab and PlayEffect its effect prefabs; the names "never"
        // sit in the half that the type ignores. The empty effect entry adds nothing.
        Own.Animation("probe", """
            { "ExtensionDataList": [ { "AnimName": "Idle" }, { "AnimName": "Attack", "EventList": [
              { "EventType": "PlayAudio", "AudioPrefabName": "voice", "AudioClipNameArr": ["shout"],
                "EffectDataList": [{ "EffectPrefabName": "never" }] },
              { "EventType": "PlayEffect", "AudioPrefabName": "never", "AudioClipNameArr": ["swish"],
                "EffectDataList": [{ "EffectPrefabName": "spark" }, { }] } ] } ] }
            """);

        var plan = new PreloadPlan().Animations(ResourceLoadManager.Instance.GetAnimation("probe"));

        Assert.Equal("voice shout spark swish", Names(plan));
    }

    [Fact]
    public void Scripts_start_a_preload_and_wait_for_it()
    {
        Create(Record());
        var wait = Lua("""
            local group = TableTool.GetCardCallGroupData(123)
            Room.BuildPreloadNpcDataFromCallGroup(group)
            return Game.Instance:Run(Room.Current:WaitPreloadNpcDataFromCallGroup(group))
            """);
        var routine = As<Routine>(wait);
        // Loading takes several frames, so a wait that is already over here would not have waited
        // at all.
        Assert.False(routine.IsDone);

        Until(() => routine.IsDone, "the bear", seconds: 5);

        Assert.True(NewPool.Npc!.IsPreLoadComplete("bear"));
    }

    // The group's first unit has the skill with the shell, and its template is not loaded.
    [Theory]
    [InlineData("SkillEffectFromFromCallGroup", "TableTool.GetCardCallGroupData(9001)", "fly hit dust fade trail spin")]
    [InlineData("SkillEffectFromFromNpcData", "TableTool.GetNpcData(9001)", "fly hit dust fade trail spin")]
    [InlineData("SkillEffectFromSkillIdAndLevel", "9001, 10", "fly hit dust fade trail spin")]
    [InlineData("SkillEffectFromSubSkillId", "9001", "fly hit dust fade trail spin")]
    [InlineData("SkillEffectFromBulletData", "'splinter'", "spin never fly hit dust fade")]
    [InlineData("SkillEffectFromBulletData", "nil", "")]
    [InlineData("AnimationEffectAndAudioFromAnimExtend", "ResourceLoadManager.Instance:GetAnimation('probe')", "spark")]
    [InlineData("AnimationEffectAndAudioFromNpcData", "TableTool.GetNpcData(9001)", "")]
    [InlineData("AnimationEffectAndAudioFromCallGroup", "nil", "")]
    public void A_scripts_wait_is_for_what_the_starter_of_its_name_asks_for(string kind, string arguments, string names)
    {
        // The unit reaches the shell through its death skill. Its template is not loaded, so the
        // case that asks for animations by unit finds none.
        Own.Row("npcdata", 9001, like: -1, ("PrefabName", "unloaded"), ("IDDeathSkill", 9001), ("DeathSkillLevel", 10));
        Own.Row("callgroup", 9001, like: -1, ("NPCID1", 9001));
        Own.Animation("probe", """
            { "ExtensionDataList": [ { "AnimName": "Attack", "EventList": [
              { "EventType": "PlayEffect", "EffectDataList": [{ "EffectPrefabName": "spark" }] } ] } ] }
            """);
        Create(Record());

        // Both pool functions are replaced by recorders: one notes what is started, the other what
        // is waited for. The second returns true, so the wait runs through at once and the lists
        // are complete on return; sub(2) cuts the leading space. The text is interpolated, so a
        // Lua table in braces would be taken for C#.
        var asked = Lua($"""
            local started, awaited = '', ''
            ScriptOverrides.Set('NewSpawnPool.BuildPreLoadObj', function(_, name) started = started .. ' ' .. name end)
            ScriptOverrides.Set('NewSpawnPool.IsPreLoadComplete', function(_, name)
              awaited = awaited .. ' ' .. name
              return true
            end)
            Room.BuildPreloadNpc{kind}({arguments})
            Game.Instance:Run(Room.Current:WaitPreloadNpc{kind}({arguments}))
            return started:sub(2) .. '|' .. awaited:sub(2)
            """);

        // Start and wait must name the same items in the same order; a wait for something never
        // started would not end.
        Assert.Equal($"{names}|{names}", asked.ToString());
    }

    /// <summary>
    /// Keeps the plan's order, so the expected strings fix the order as well as the names.
    /// </summary>
    private static string Names(PreloadPlan plan) => string.Join(' ', plan.Items.Select(item => item.Name));
}
