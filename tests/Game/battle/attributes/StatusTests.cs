/*
 * Checks when a status such as a freeze or a shield begins, ends and is used up. A status can hold
 * several shares, each with its own time, value and buff, and its group decides whether time,
 * value, either or neither ends it. Tests add shares through Add, move time with Logic and send
 * damage through the shield with Cast. The callback writes status, kind and direction into _heard.
 */
using static Meridel.StatusType;

namespace Game.Tests;

public sealed class StatusTests : TestGame
{
    private readonly AttributeEffect _hub = new(null);
    private readonly List<string> _heard = [];

    public StatusTests() =>
        _hub.SetFuncOnEffect(null, null, (status, kind, isAdd) => _heard.Add($"{(int)status} {(int)kind} {isAdd}"), null, null);

    private StatusManager Statuses => _hub.StatusManager;

    [Theory]
    [InlineData(BadStatusFrz, 1, 0, 2)]
    [InlineData(BadStatusFrz, -1, 0, 1)]
    [InlineData(GoodImmunityBadStatus, 1.2f, 0, 3)]
    [InlineData(BadStatusCannotMedical, 0, 5, 20)] // by value alone
    [InlineData(GoodStatusInvildV, 9, 0.1f, 1)]
    [InlineData(GoodStatusDamageCounteract, 1, 5, 2)] // by either
    [InlineData(GoodStatusDamageCounteractCount, 9, 0, 1)]
    [InlineData(BadStatusNotMove, -1, 0, 20)] // by neither
    [InlineData(EffectStatusNoAction, 1, 0, 20)]
    public void A_status_ends_by_the_rule_of_its_group(StatusType status, float time, float value, int expectedTicks)
    {
        Add(status, time, value);

        var ticks = 0;
        for (; ticks < 20 && Statuses.HaveStatus(status); ticks++)
            Statuses.Logic(0.5f);

        Assert.Equal(expectedTicks, ticks);
    }

    [Fact]
    public void The_longest_time_holds_and_names_the_look()
    {
        Add(BadStatusFrz, 2, kind: 1);
        Add(BadStatusFrz, 3, kind: 2);
        // While the status is on, further shares make no new call. At the end the kind comes from
        // the share of 3 s, not from the first or the last one added.
        Add(BadStatusFrz, 1, kind: 3);

        Statuses.Logic(2.9f);
        Assert.Equal(["1 1 True"], _heard);

        Statuses.Logic(0.1f);
        Assert.Equal(["1 1 True", "1 2 False"], _heard);
    }

    [Fact]
    public void One_share_of_a_shield_takes_a_hit_and_its_end_ends_its_buff()
    {
        foreach (var (buff, value) in ((int, float)[])[(1, 100), (2, 50)])
        {
            _hub.BuffManager.AddBuff(buff, -1, true, 0, 9, true, true, 1);
            Add(GoodStatusDamageCounteract, 9, value, buff);
        }

        // The share of 100 takes what it can and 20 gets through, although the second share of 50
        // is untouched.
        Assert.Equal(20, Cast(120));
        Statuses.Logic(0.5f);

        // The used-up share ended buff 1 at the next tick.
        Assert.Equal((0, 9), (_hub.BuffManager.GetBuffTime(1), _hub.BuffManager.GetBuffTime(2)));
        // So small a hit passes whole and costs the shield nothing: the next hit of 60 still meets
        // the full 50.
        Assert.Equal(0.05f, Cast(0.05f));
        Assert.Equal(10, Cast(60));
        Assert.Equal(7, Cast(7));
    }

    [Fact]
    public void Spending_goes_through_all_shares()
    {
        Add(GoodStatusDamageCounteract, 9, 3, buff: 1);
        Add(GoodStatusDamageCounteract, 9, 5, buff: 2);

        // Unlike a hit, spending carries over: 3 from the first share and 3 from the second leave
        // 2, so a hit of 10 lets 8 through.
        Statuses.SpendStatusValue(GoodStatusDamageCounteract, 6);

        Assert.Equal(8, Cast(10));
    }

    [Fact]
    public void Taking_a_status_back_switches_it_off_or_lessens_the_share_of_that_buff()
    {
        Add(GoodImmunityDamage, 9);
        Add(GoodStatusDamageCounteract, 9, 50, buff: 1);

        // The result tells whether the status ended. The immunity goes although buff 1 didn't give
        // it; the shield keeps 50 - 20 = 30.
        Assert.True(Statuses.DelStatus(1, GoodImmunityDamage, 0));
        Assert.False(Statuses.DelStatus(1, GoodStatusDamageCounteract, 20));

        Assert.False(Statuses.HaveStatus(GoodImmunityDamage));
        Assert.Equal(70, Cast(100));
    }

    [Fact]
    public void Bad_statuses_are_cleared_and_good_ones_stay()
    {
        Add(BadStatusFrz, 9);
        Add(BadStatusNotMove, 9);
        Add(GoodStatusBaTi, 9);
        // Drops the lines from adding, so what follows comes from the clearing alone.
        _heard.Clear();

        Statuses.ClearBadStatus();
        Statuses.Logic(0.5f);

        Assert.Equal(["1 -1 False", "7 -1 False"], _heard);
        Assert.True(Statuses.HaveStatus(GoodStatusBaTi));
    }

    [Theory]
    [InlineData(float.NaN, 1)]
    [InlineData(1, float.PositiveInfinity)]
    public void A_status_from_the_server_that_would_never_end_is_refused(float time, float value)
    {
        Assert.False(Statuses.AddStatus(BadStatusFrz, 1, 1, 1, time, value, EffectType.Invalid, bIsFromServer: true));

        ExpectError("Status 1 not added");
        Assert.False(Statuses.HaveStatus(BadStatusFrz));
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(24)]
    [InlineData(33)] // would be bit 1
    public void What_is_no_status_is_never_held(int number)
    {
        Add(BadStatusFrz, 9);

        Assert.False(Statuses.AddStatus((StatusType)number, 1, 1, 1, 1, 1, EffectType.Invalid, bIsFromServer: true));
        Statuses.RemoveStatus((StatusType)number);

        Assert.False(Statuses.HaveStatus((StatusType)number));
        Assert.True(Statuses.HaveStatus(BadStatusFrz));
    }

    /// <summary>
    /// A local status, not one from the server. The defaults of -1 mean no buff and no kind.
    /// </summary>
    private void Add(StatusType status, float time, float value = 0, int buff = -1, int kind = -1) =>
        Assert.True(Statuses.AddStatus(status, 0, 1, buff, time, value, (EffectType)kind, bIsFromServer: false));

    /// <summary>What the shield lets through.</summary>
    private float Cast(float damage)
    {
        Statuses.CastStatusValue(GoodStatusDamageCounteract, ref damage);
        return damage;
    }
}
