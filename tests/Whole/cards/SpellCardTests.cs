/*
 * Casts the spell cards 141 to 145 and checks the damage, states and movement they cause on foes,
 * friends and buildings. Each test hands its body to InBothLives, spawns its units inside it,
 * casts, and then either runs for a fixed time or polls with Until. Expected numbers come from
 * Told where the card states them, so a changed table does not break those tests. Enemy units walk
 * towards +z, which is why the top, running the other way, drags them back to lower z.
 */
namespace Whole.Tests;

public sealed class SpellCardTests : CardTest
{
    private const int Caster = 1, GuardTower = 201;
    private const int FireRain = 141, Frost = 142, Honey = 143, Top = 144, Varnish = 145;
    private const int Frozen = 2, March = 12, Sticky = 19, Dizzy = 21, Varnished = 22; // states

    [Fact]
    public void Fire_rain_hits_each_foe_in_its_circle_once_and_the_stages_towers_less() => InBothLives(() =>
    {
        // Takes away the tower's first normal skill, so that its own shots cannot add to the
        // losses compared below.
        Own.Row("npcdata", GuardTower, like: GuardTower, ("IDNormalSkill1", -1));
        // Dummies are foes unless Home is given. Those at 0 and 2.4 lie inside the circle, the one
        // at 3.2 outside, and the friend at 1 is inside but spared.
        Agent[] toys = [Dummy(0, 0), Dummy(2.4f, 0), Dummy(-3.2f, 0), Dummy(0, 1, Home), Spawn(Enemy, GuardTower, 0, -2.5f)];
        Battle.Run(1.5f);

        Battle.Cast(Home, FireRain, 0, 0);
        Battle.Run(2);

        var damage = Told(FireRain, "Damage");
        Assert.Equal([damage, damage, 0, 0, Told(FireRain, "DamageToTowers")], toys.Select(toy => (float)Lost(toy)));
    });

    [Fact]
    public void Frost_holds_foes_as_long_as_its_panel_says_but_no_building() => InBothLives(() =>
    {
        var (foe, wall) = (Spawn(Enemy, Pikeman, 0, -2), Spawn(Enemy, Palisade, 2.5f, 0));
        Battle.Run(1.5f);

        Battle.Cast(Home, Frost, 0, 0);
        Until(() => foe.AnimManager.IsPlaying("Frozen"), "the frost", 2);
        var (place, since) = (foe.Position, Clock.Now);
        Assert.False(wall.IsHaveState(Frozen));
        // The thaw is read from the pikeman walking on, not from his state, so the measured time
        // includes the first 0.05 units of his way.
        Until(() => Vector3.Distance(place, foe.Position) > 0.05f, "the thaw", 5);

        Assert.Equal(Told(Frost, "Lasts"), Clock.Now - since, tolerance: 0.4f);
        Assert.Equal(0, Lost(foe));
    });

    [Fact]
    public void Honey_lies_straight_across_the_meadow_and_halves_the_pace_and_ends_a_march() => InBothLives(() =>
    {
        // Puts the two outer dummies 0.3 inside the ends of the strip, whose length runs along x.
        // The third shares the strip's x but stands 1.5 behind, which shows that it is narrow in
        // z.
        var reach = Told(Honey, "Width") / 2 - 0.3f;
        var (left, right, behind) = (Dummy(4 - reach, -10), Dummy(4 + reach, -10), Dummy(4, -11.5f));
        var walker = Spawn(Enemy, Pikeman, 3, -17);
        Battle.Cast(Home, Honey, 4, -10);
        Battle.Run(1.5f);
        // Measured before the march state is added, because the halved pace is compared with the
        // plain one.
        var pace = Pace(walker);
        walker.AddState(March);

        Until(() => walker.IsHaveState(Sticky), "the honey", 4);
        Battle.Run(0.6f);

        Assert.False(walker.IsHaveState(March));
        Assert.Equal(pace / 2, Pace(walker), tolerance: 0.1f);
        Assert.Equal([true, true, false], new[] { left, right, behind }.Select(foe => foe.IsHaveState(Sticky)));
    });

    [Fact]
    public void Honey_halves_the_blows_of_foes() => InBothLives(() =>
    {
        Own.Row("npcdata", 51, like: Pikeman, ("AtkValue", 40));
        var (friend, foe) = (Dummy(0, 0, Home), Spawn(Enemy, 51, 0, -2));
        Assert.Equal([40], Losses(friend, 1));

        Battle.Cast(Home, Honey, 0, foe.Position.Z);
        Until(() => foe.IsHaveState(Sticky), "the honey", 2);

        Assert.Equal([20, 20], Losses(friend, 2));
    });

    [Fact]
    public void The_top_drags_foes_towards_their_base_and_leaves_them_dizzy() => InBothLives(() =>
    {
        var (foe, friend) = (Dummy(0, 2), Dummy(0.8f, 0, Home));

        Battle.Cast(Home, Top, 0, 4);
        Assert.Equal([(int)Told(Top, "Damage"), (int)Told(Top, "Damage")], Losses(foe, 2));
        Until(() => foe.IsHaveState(Dizzy), "that it topples", 5);

        // From z = 2 the foe has to be dragged between 4.5 and 7.5 units.
        Assert.InRange(foe.Position.Z, -5.5f, -2.5f);
        Assert.Equal(0, Lost(friend));
        Assert.False(friend.IsHaveState(Dizzy));
    });

    [Theory]
    [InlineData(Pikeman)]
    [InlineData(Hound)]
    public void The_top_also_drags_along_who_marches(int unit) => InBothLives(() =>
    {
        // The large HPmax keeps both kinds of unit alive through the top's hits until it topples.
        Own.Row("npcdata", 51, like: unit, ("HPmax", 20_000));
        var marcher = Spawn(Enemy, 51, 0, -10);
        Battle.Run(1.5f);

        Battle.Cast(Home, Top, 0, marcher.Position.Z + 3);
        Until(() => Lost(marcher) > 0, "the top", 3);
        var met = marcher.Position.Z;
        Until(() => marcher.IsHaveState(Dizzy), "that it topples", 5);

        Assert.InRange(marcher.Position.Z, -20, met - 2);
    });

    [Fact]
    public void The_top_stays_on_the_meadow_and_leaves_foes_at_its_end_dizzy_too() => InBothLives(() =>
    {
        var foe = Dummy(6, -19);

        Battle.Cast(Home, Top, 6, -18);

        Until(() => foe.IsHaveState(Dizzy), "that it topples", 6);
    });

    [Fact]
    public void Varnish_ends_frost_and_keeps_honey_off_and_takes_damage() => InBothLives(() =>
    {
        var (friend, foe) = (Dummy(0, 0, Home), Dummy(1, 0));
        // The state is set directly, so no frost needs to be cast, and the varnish alone has to
        // end it.
        friend.AddState(Frozen);

        Battle.Cast(Home, Varnish, 0, 0);
        Until(() => friend.IsHaveState(Varnished), "the varnish", 2);
        Battle.Cast(Enemy, Honey, 0, 0);
        Battle.Run(1.2f);
        Assert.False(friend.IsHaveState(Frozen) || friend.IsHaveState(Sticky) || foe.IsHaveState(Varnished));

        Battle.Cast(Enemy, FireRain, 0, 0);
        // The varnish takes 150 off the hit and lets the rest through.
        Assert.Equal([Attack(Caster) - 150], Losses(friend, 1));
    });
}
