/*
 * Checks when a unit's collected hits are sent as message 10020 and what its bytes are. Hits go in
 * through AddBeAttackInfo and wait in BeAttackList until their sum, their number or a forced call
 * sends them.
 */
namespace Whole.Tests;

public sealed class DamageReportTests : RoomTest
{
    private readonly AgentUpdateInfo _unit = new();

    /// <summary>
    /// Changes add up with their sign: -500, 500, -500 never gets past 500 in size, though 1500
    /// points were moved.
    /// </summary>
    [Theory]
    [InlineData(new[] { -300f, -300 }, 0)]
    [InlineData(new[] { -300f, -500 }, 0)]
    [InlineData(new[] { -300f, -300, -300 }, 3)]
    [InlineData(new[] { 801f }, 1)]
    [InlineData(new[] { -500f, 500, -500 }, 0)]
    public void Hits_wait_until_they_add_up_to_more_than_800(float[] hits, int sent)
    {
        Array.ForEach(hits, change => Hit(change));

        // A report is one count byte and 19 bytes a hit; integer division drops the count: 58 / 19
        // = 3.
        Assert.Equal(sent, SentAs(10020).Sum(body => body.Length / 2 / 19));
        Assert.Equal(hits.Length - sent, _unit.BeAttackList.Count);
    }

    [Fact]
    public void The_101st_hit_sends_all()
    {
        // 102 points stay far below 800, so only the count can trigger the report; the last hit
        // stays behind.
        for (var i = 0; i < 102; i++)
            Hit(-1);

        var body = Assert.Single(SentAs(10020));
        Assert.Equal(("65", 1 + 101 * 19), (body[..2], body.Length / 2));
    }

    [Fact]
    public void A_forced_report_carries_the_newest_key_frame_and_goes_once()
    {
        Fight(AgainstComputer).KeyFrameNoFromServer = 90;
        Hit(-300);
        Hit(-5000, isRecorded: false);

        _unit.SendSyncUnitDamageData(bForceSend: true);
        _unit.SendSyncUnitDamageData(bForceSend: true);

        // Little-endian: count 1, key frame 90, then further on -300 as a float, 258 and 1001. The
        // unrecorded hit of -5000 is missing.
        Assert.Equal(["01" + "5A000000" + "01" + "0200" + "000096C3" + "0201" + "E9030000" + "00" + "01"], SentAs(10020));
        Assert.Equal(2, _unit.mBeAttackLen);
    }

    private void Hit(float change, bool isRecorded = true) => _unit.AddBeAttackInfo(1001, 0, 258, change, true, 1, 2, isRecorded);
}
