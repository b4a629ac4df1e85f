/*
 * Fixes the byte layout of the room messages. The tests write a message with Written and compare
 * the hex, then read that hex through Body and compare the fields, so an error made alike in
 * reading and writing still shows. Numbers have their lowest byte first, and the width of a field
 * depends on the message: a unit takes four bytes in a death and two in a report.
 */
namespace Game.Tests;

public sealed class RoomMessageTests
{
    // As floats: 1 = 0000803F, -2 = 000000C0, 2.5 = 00002040, 90 = 0000B442, -300 = 000096C3.

    [Fact]
    public void A_death_has_its_wire_form()
    {
        // Chosen to show widths and signs: 258 is 02010000, so a swapped or missing byte is seen,
        // and the attacker -1 fills four bytes while the attacker's player 255 fills one.
        var death = new KillUnit(Player: 1, DeathType.Burn, BySkill: true, Unit: 258,
            AttackerPlayer: 255, Attacker: -1, DamageId: 1001, Damage: 90, X: 2.5f, Z: -2, Hits: 7);
        var wire = "01" + "03" + "01" + "02010000" + "FF" + "FFFFFFFF" + "E9030000" + "0000B442" + "00002040" + "000000C0" + "07";

        Assert.Equal(wire, Written(death.Write));
        Assert.Equal(death, KillUnit.Read(Body(wire)));
    }

    [Fact]
    public void A_target_has_its_wire_form()
    {
        var target = new UnitTarget(Player: 1, Unit: 258, TargetPlayer: 0, TargetUnit: 7);
        var wire = "01" + "02010000" + "00" + "07000000";

        Assert.Equal(wire, Written(target.Write));
        Assert.Equal(target, UnitTarget.Read(Body(wire)));
    }

    [Fact]
    public void A_play_has_its_wire_form()
    {
        var play = new PlayHandCard(Player: 1, Card: 37, X: 2.5f, Z: -2);
        var wire = "01" + "25000000" + "00002040" + "000000C0";

        Assert.Equal(wire, Written(play.Write));
        Assert.Equal(play, PlayHandCard.Read(Body(wire)));
    }

    [Fact]
    public void A_summons_has_its_wire_form()
    {
        // Here the player takes four bytes, not one as in the death, the target and the play.
        var call = new CallUnit(Player: 1, Unit: 9, SubSkill: 106, State: 1106, X: 1, Z: -2, Yaw: 90);
        var wire = "01000000" + "09000000" + "6A000000" + "52040000" + "0000803F" + "000000C0" + "0000B442";

        Assert.Equal(wire, Written(call.Write));
        Assert.Equal(call, CallUnit.Read(Body(wire)));
    }

    [Fact]
    public void A_unit_report_tells_only_what_has_changed_and_nothing_of_the_dead()
    {
        // The flags tell which fields follow: 1 for Hp, 2 for MaxHp, 4 for the position. With 8 or
        // 16 set nothing follows the unit's number, so 13 and 20 send three bytes although their
        // lower bits are set.
        UnitState[] units =
        [
            new(Flags: 7, Unit: 1, Hp: 1234, MaxHp: 4000, X: 1, Z: -2),
            new(Flags: 2, Unit: 4, MaxHp: 300),
            new(Flags: 13, Unit: 5),
            new(Flags: 20, Unit: 6),
        ];
        var report = new UnitReport(CheckCode: 0x1234, FrontLine: 2.5f, Frame: 300, [new(0, []), new(1, units)]);
        // First the check code, the front line, the frame and the number of armies. Each army then
        // has its player and its count of units in one byte each: 0000 is an army without units,
        // 0104 is player 1 with four.
        var wire = "3412" + "00002040" + "2C010000" + "02" + "0000" + "0104"
            + "07" + "0100" + "D204" + "A00F" + "0000803F" + "000000C0"
            + "02" + "0400" + "2C01"
            + "0D" + "0500"
            + "14" + "0600";

        Assert.Equal(wire, Written(report.Write));

        var read = UnitReport.Read(Body(wire));
        Assert.Equal((0x1234, 2.5f, 300), (read.CheckCode, read.FrontLine, read.Frame));
        Assert.Equal(units, read.Armies[1].Units);
    }

    [Fact]
    public void A_status_has_its_wire_form()
    {
        var entry = new BuffReport.Entry(AttackerPlayer: 1, Attacker: 5, Player: 0, Unit: 258,
            Buff: 1001, StatusType: 1, Seconds: 1, Value: 2.5f, EffectType: 300);
        var wire = "01" + "0500" + "00" + "0201" + "E9030000" + "01" + "0000803F" + "00002040" + "2C01";

        // The count in front takes two bytes.
        Assert.Equal("0100" + wire, Written(new BuffReport([entry]).Write));
        Assert.Equal([entry], BuffReport.Read(Body("0100" + wire)).Entries);

        // SyncBuffItem handles a single entry, without the count, and must agree with BuffReport
        // on the same bytes in both directions.
        var item = new SyncBuffItem();
        item.Serialize(Body(wire), storing: false);
        Assert.Equal((258, 1001), (item.m_BeAttackUnitid, item.m_BuffId));
        Assert.Equal(wire, Written(body => item.Serialize(body, storing: true)));
    }

    [Fact]
    public void A_hit_has_its_wire_form()
    {
        var hit = new DamageReport.Hit(
            KeyFrame: 90, Player: 1, Unit: 2, Change: -300, Attacker: 258, DamageId: 1001, AttackerPlayer: 0, BySkill: true);
        // The count in front is a single byte here. Change is a signed float, so -300 carries its
        // sign in the last byte, C3.
        var wire = "01" + "5A000000" + "01" + "0200" + "000096C3" + "0201" + "E9030000" + "00" + "01";

        Assert.Equal(wire, Written(new DamageReport([hit]).Write));
        Assert.Equal([hit], DamageReport.Read(Body(wire)).Hits);
    }

    [Theory]
    [InlineData("FF7F")] // 32767 of them
    [InlineData("FFFF")] // -1
    public void A_count_without_its_records_is_a_short_message(string wire)
    {
        // The body ends right behind the count. A huge or a negative one must neither throw nor
        // yield entries, and IsShort is how the caller learns of it.
        var body = Body(wire);

        Assert.Empty(BuffReport.Read(body).Entries);
        Assert.True(body.IsShort);
    }

    private static ByteBuffer Body(string wire) => new(Convert.FromHexString(wire));

    private static string Written(Action<ByteBuffer> write)
    {
        var body = new ByteBuffer();
        write(body);
        return Convert.ToHexString(body.ToArray);
    }
}
