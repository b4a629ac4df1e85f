/*
 * Sets two camps against each other and checks who may be shot or chosen, once with the relation
 * stored in the room and once with a script that answers in its place. The script is run after the
 * units stand, so a test can start with foes and turn them neutral midway.
 */
namespace Whole.Tests;

/// <summary>A camp that the stage calls neutral is a foe. Only a script that replaces the room's answer makes it neutral.</summary>
public sealed class NeutralCampTests : ShootingRange
{
    /// <summary>
    /// The same camp answers 1, any other 0, whatever the room has stored.
    /// </summary>
    private const string OthersAreNeutral = """
        ScriptOverrides.Set('RelationManager.GetRelation(int,int)', function(_, a, b) return a == b and 1 or 0 end)
        """;

    /// <summary>
    /// The stored relation is neutral in all four rows, so the script alone swaps which bullet
    /// hits.
    /// </summary>
    [Theory]
    [InlineData(false, """ "IsEnemy": true """, 100)]
    [InlineData(false, """ "IsEnemy": false, "IsNeutral": true """, 0)]
    [InlineData(true, """ "IsEnemy": true """, 0)]
    [InlineData(true, """ "IsEnemy": false, "IsNeutral": true """, 100)]
    public void A_shot_for_neutrals_hits_only_those_of_a_script(bool byScript, string fields, float damage)
    {
        var (attacker, target) = (Stand(0, 0, 0), Stand(1, 0, 4));
        Battle.Room.RelationManager!.SetRelation(0, 1, RelationType.Neutral);
        if (byScript)
            Own.Run(OthersAreNeutral);

        StepsOf(Shoot(attacker, target, Bullet("DIRECTTISSIMA", fields)));

        Assert.Equal(damage, 1000 - target.HP);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_neutral_unit_is_never_chosen_but_stays_the_target_of_a_skill_for_neutrals(bool isForNeutrals)
    {
        var (unit, target) = (Stand(0, 0, 0), Stand(1, 0, 4));
        var attack = unit.AttackManager;
        unit.SkillManager.SetSkill(0, Skill(101, ("CanUseToNeutral", isForNeutrals)), 1);
        // The target is set and the attack begun while it is still a foe; afterwards a new attack
        // would find nobody.
        unit.TargetManager.DesiredTarget = target;
        Assert.True(attack.CreateAttack(out var skill, out _));
        attack.SetAttackData(skill, target);

        Own.Run(OthersAreNeutral);

        Assert.Equal(isForNeutrals, attack.CanAttack());
        Assert.False(attack.CreateAttack(out _, out _));
    }
}
