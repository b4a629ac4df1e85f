/*
 * Tests how skills fill their slots, which of them a unit may use, and when their shots are fired
 * and land. Some tests stand units in range and let the battle run; others take an AttackManager
 * from Begin and feed it frames by hand, or load single bullets into slots. Results are mostly
 * read from HP: a dummy starts with 1000 and a plain blow takes 100. Several tests reuse a dead
 * unit's object or a returned bullet, because both are pooled and must not carry anything over
 * into the next life.
 */
namespace Whole.Tests;

/// <summary>Skills and their shots.</summary>
public sealed class AttackTests : ShootingRange
{
    /// <summary>
    /// The slot of the skill that a player's unit uses on request only.
    /// </summary>
    private const int Manual = 8;

    [Theory]
    [InlineData(11, 101, 1, null)]
    [InlineData(0, 777, 1, "invalid skill id[777]")]
    [InlineData(0, 101, 0, "subskill is invalid[0][-1]")]
    [InlineData(0, 101, 2, "subskill is invalid[2][-1]")]
    [InlineData(0, 9000, 1, "subskill doesn't exist[777]")]
    public void A_slot_that_cannot_be_filled_stays_as_it_was(int slot, int skillId, int level, string? error)
    {
        // Row 9000 exists but points to the missing subskill 777, so the last case passes the
        // skill lookup and fails one step later.
        Own.Row("skill", 9000, like: 101, ("IDSkillSub0", 777));
        var skills = Stand(0, 0, 0).SkillManager;
        skills.SetSkill(0, 102, 1);

        // The result does not tell whether the skill went in: slot 11 gives false without an error
        // line, while the unknown skill 777 gives true and logs one.
        Assert.Equal(error is not null, skills.AddSkillByIndex(slot, skillId, level));

        Assert.Equal(102, skills.GetSkill(0)!.SkillId);
        if (error is not null)
            ExpectError(error);
    }

    [Theory]
    [InlineData(0, -1, "3 0")]
    [InlineData(1, -1, "8 3 0")] // nobody tells the computer's units
    [InlineData(0, Manual, "8 3 0")]
    [InlineData(0, 1, "1 3 0")] // although it cools down
    [InlineData(0, 4, "3 4 0")]
    public void Skills_are_tried_by_rank_and_wish(int player, int desired, string expected)
    {
        var skills = Stand(player, 0, 0).SkillManager;
        // A long cool-down keeps slots 1 and 4 out of the list unless they are wished for.
        var slow = Skill(101, ("CoolDownTime", 60));
        foreach (var (slot, skill) in ((int, int)[])[(0, 101), (1, slow), (2, 101), (3, 101), (4, slow), (Manual, 101), (10, 101)])
            skills.SetSkill(slot, skill, 1);

        skills.GetSkill(2)!.IsActive = false;
        skills.DesiredSkillIndex = desired;
        var usable = new List<Skill>();
        skills.GetUsableSkillList(usable);

        // Without a wish 1 and 4 are cooling down, 2 is inactive, 8 was not asked for and 10 is
        // not listed, which leaves "3 0". A wished slot 1 goes to the front, but a wished slot 4
        // only takes its usual rank between 3 and 0.
        Assert.Equal(expected, string.Join(' ', usable.Select(skill => skill.SkillIndex)));
    }

    [Fact]
    public void A_piper_plays_his_tune_every_five_seconds_between_his_notes()
    {
        var foe = Stand(1, 0, -4);
        var friend = Stand(0, 2, 0);
        // Lowered so that healing can show.
        friend.HP = 100;

        Battle.Spawn(0, 104, 0, 0);
        Run(4.5f);
        Assert.Equal(100, friend.HP);
        Assert.True(foe.HP < 1000);

        Run(9.5f);
        Assert.Equal(200, friend.HP);
        Assert.Equal(120, friend.AttributeEffect.Patk, 2);
    }

    [Fact]
    public void A_manual_skill_is_used_once_when_the_player_asks_for_it()
    {
        var foe = Stand(1, 0, 1.5f);
        var unit = Stand(0, 0, 0);
        unit.SkillManager.AddSkillByIndex(Manual, 101, 1);
        Run(2);
        Assert.Equal(1000, foe.HP);

        unit.SetAttackData(Manual, foe);
        Run(4);

        // One blow in four seconds, and the wish is back at -1, so the skill is not repeated.
        Assert.Equal((900, -1), (foe.HP, unit.SkillManager.DesiredSkillIndex));
    }

    [Fact]
    public void A_script_can_chain_a_second_skill_to_an_attack()
    {
        var foe = Stand(1, 0, 1.5f);
        var unit = Stand(0, 0, 0);
        unit.SkillManager.SetSkill(Manual, 101, 1);
        unit.SkillManager.SetSkill(1, Skill(101, ("IDDamage1", 13)), 1);
        // Inactive, so the unit cannot choose it by itself and the 200 must come through the
        // script.
        unit.SkillManager.GetSkill(1)!.IsActive = false;
        // The function answers only while the manual skill is the current one. For the chained
        // skill it returns nil, which ends the chain after one link.
        Own.Run("""
            ScriptOverrides.Set('SkillManager.GetSerialSkill', function(skills)
              if skills.ManualSkill and skills.ManualSkill.Agent.AttackManager.Skill == skills.ManualSkill then
                return skills:GetSkill(1)
              end
            end)
            """);

        unit.SetAttackData(Manual, foe);
        Run(4);

        Assert.Equal(1000 - 100 - 200, foe.HP);
    }

    [Fact]
    public void Shots_are_fired_when_their_frame_has_come_and_each_once()
    {
        // The first shot takes 100 and is due at frame 6, the second takes 20 at frame 15. Frame 5
        // is too early for either, 9 brings the first, 15 the second exactly on its frame, and 999
        // must not repeat them.
        var (attack, target) = Begin(Skill(101, ("ShootTime1", 6), ("IDDamage2", 15), ("BulletName2", "melee"), ("ShootTime2", 15)));
        attack.BeginAttack();
        var left = new List<float>();

        foreach (var frame in (float[])[5, 9, 15, 999])
        {
            attack.FireBullet(frame);
            // Gives the fired bullet a step to hit before HP is read.
            Frame();
            left.Add(target.HP);
        }

        Assert.Equal([1000, 900, 880, 880], left);
        Assert.True(attack.IsAllBulletFired);
    }

    [Fact]
    public void A_missing_bullet_costs_one_line_and_the_other_shots_hit()
    {
        var foe = Stand(1, 0, 1.5f);
        var skill = Skill(101, ("BulletName1", "nothing"), ("IDDamage2", PlainHit), ("BulletName2", "melee"));

        Stand(0, 0, 0, Npc(("IDNormalSkill1", skill)));
        // Only the second shot has a bullet that exists, so the fall from 1000 to 700 is three of
        // its hits.
        Until(() => foe.HP <= 700, "three blows", 6);

        ExpectError("Shot \"nothing\"");
    }

    [Fact]
    public void A_unit_whose_birth_shot_cannot_be_built_is_born_all_the_same()
    {
        var skill = Skill(1106, ("IDDamage1", PlainHit), ("BulletName1", "melee"), ("NeedTarget", true));

        var unit = Stand(0, 0, 0, Npc(("IDBornSkill", skill), ("BornSkillLevel", 1)));

        ExpectError("needs a target");
        // A foe strikes the newborn here: the full 100 shows that it stands in the battle and can
        // be hurt.
        Assert.Equal(100, Strike(Stand(1, 0, 2), unit));
    }

    [Theory]
    [InlineData(false, 900)]
    [InlineData(true, 1000)]
    public void A_shoot_event_waits_for_a_late_bullet_but_not_into_the_next_attack(bool beginsAgain, float expected)
    {
        // The template has to be forgotten after the units stand and before the attack loads its
        // bullet, which is what the callback is for.
        var (attack, target) = Begin(101, before: () => ForgetTemplate("Bullet_Oblong"));
        Assert.False(attack.IsAllBulletReady());

        attack.FireBullet(12);
        if (beginsAgain)
        {
            attack.FinishAttack();
            attack.BeginAttack();
        }

        Until(attack.IsAllBulletReady, "the template", 5);
        Frame(5);

        // Normally the late bullet is fired, hits and goes back to the pool. After a new beginning
        // the old event is void, so the new attack's bullet is still waiting, which makes one
        // active.
        Assert.Equal((expected, beginsAgain ? 1 : 0), (target.HP, NewPool.Bullet!.ActiveCount));
    }

    [Fact]
    public void A_slot_does_not_keep_a_bullet_that_has_gone_to_somebody_else()
    {
        var (dead, other) = (Stand(0, 0, 0), Stand(1, 0, 2));
        var slot = Load(dead, other, "melee");
        var bullet = slot.BulletObj;
        Kill(dead);
        Frame(2);

        var next = Load(other, null, "melee");
        Assert.Same(bullet, next.BulletObj);
        // The old slot still exists, but its bullet now belongs to the other unit. Neither firing
        // nor clearing it may touch that bullet, so the new owner's count stays at 1.
        slot.Fire();
        slot.Clear();
        Frame(2);

        Assert.Equal((true, 1), (next.IsValid, other.beBulletUsedConut));
    }

    [Fact]
    public void The_arrow_of_a_dead_archer_lands_as_his_and_his_body_waits_for_it()
    {
        var archer = Stand(0, 0, 0);
        // Kept by value, because the archer's object is handed out again later in the test.
        var archerId = archer.UnitId;
        var target = Stand(1, 0, 8, Npc(("HPmax", 50), ("PrefabName", "captain")));
        // At 1.5 units a second the arrow needs several seconds for the 8 units, so the archer is
        // long dead when it lands.
        var arrow = Shoot(archer, target, Bullet("FAKE", """ "Speed": 1.5, "Range": 12 """));

        Kill(archer);
        StepsOf(arrow);

        Assert.NotNull(archer.Unit);
        var report = KillUnit.Read(ByteBuffer.CreateByteBuffer(Battle.Sent.Last(message => message.Id == 10003).Body));
        Assert.Equal(archerId, report.Attacker);

        Until(() => archer.Unit is null, "the body to leave", 1);
        // Once the arrow has landed the same object is reused, and it must strike with its new
        // attack of 7.
        Assert.Same(archer, Stand(0, 0, 0, Npc(("AtkValue", 7))));
        Assert.Equal(7, Strike(archer, Stand(1, 2, 0)));
    }

    [Fact]
    public void A_unit_that_died_of_its_death_skill_strikes_again_in_its_next_life()
    {
        var foe = Stand(1, 0, 0);
        var doll = Stand(0, 0, 1.5f, Card(108, attack: 62));

        // Ends the doll's life, death skill included, and stands the same object up again as a new
        // unit.
        Recycle(doll, 0, 0, 1.5f);
        var before = foe.HP;
        Until(() => foe.HP < before, "her blow", 4);

        Assert.Equal(62, before - foe.HP);
        Assert.DoesNotContain(Battle.Sent, message => message.Id == 10006); // the server bears the small ones
    }

    /// <summary>An attack by hand, of a dummy that does not know the skill.</summary>
    private (AttackManager Attack, Agent Target) Begin(int skillId, Action? before = null)
    {
        var attacker = Stand(0, 0, 0);
        var target = Stand(1, 0, 1.5f);
        var attack = attacker.AttackManager;
        // Runs after both units stand and before the attack gets its skill, so a test can spoil
        // what the loading needs.
        before?.Invoke();
        // The skill is passed directly and never enters a slot. Its id must also be that of a
        // subskill row, since the lookup uses the same number.
        attack.SetAttackData(new Skill(attacker, skillId, 1, TableTool.GetSkillDataSub(skillId)!, 0), target);
        attack.BeginAttack();
        return (attack, target);
    }
}
