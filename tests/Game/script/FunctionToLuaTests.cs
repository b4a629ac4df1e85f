/*
 * Checks helpers that scripts call for player numbers written as text, for packed bits and for the
 * game's calendar.
 */
using Meridel;

namespace Game.Tests;

public class FunctionToLuaTests
{
    /// <summary>
    /// The digits count in base 32 with Z as 0 and Y as 1, so 32 is YZ. Lower case must be read as
    /// well.
    /// </summary>
    [Theory]
    [InlineData(0u, "#Z")]
    [InlineData(1u, "#Y")]
    [InlineData(32u, "#YZ")]
    [InlineData(17u, "#H")]
    [InlineData(18u, "#J")] // no I
    [InlineData(uint.MaxValue, "#3XXXXXX")]
    public void A_players_number_has_a_text_without_look_alikes(uint number, string text)
    {
        Assert.Equal(text, FunctionToLua.UInt10To32(number));
        Assert.Equal(number, FunctionToLua.UInt32To10(text.ToLowerInvariant()));
    }

    /// <summary>
    /// The refusal is 0, which is also the value of #Z.
    /// </summary>
    [Theory]
    [InlineData("#ZXXXXXX")]
    [InlineData("#I")]
    [InlineData("YZ")]
    [InlineData("#")]
    [InlineData("#YYYYYYYY")]
    public void Other_texts_are_no_number(string text) => Assert.Equal(0u, FunctionToLua.UInt32To10(text));

    [Fact]
    public void Bits_are_taken_from_packed_numbers()
    {
        // Positions wrap at 32, so 34 means bit 2, which is set in 5 (binary 101); bit 1 is not.
        Assert.True(FunctionToLua.BitOperation(5, 34));
        Assert.False(FunctionToLua.BitOperation(5, 1));
        Assert.Equal(65535, FunctionToLua.GetHighBitData(-1));
        Assert.Equal(2, FunctionToLua.GetLowBitData(0x10002));
    }

    [Fact]
    public void The_calendar_knows_no_leap_day()
    {
        // 29 February is day 60, which is 1 March in a year of 365 days.
        using var clock = new TestClock { Local = new DateTime(2028, 2, 29, 13, 30, 15) };

        Assert.Equal(28, FunctionToLua.GetTimeDate().currentMonthMaxDay);
        Assert.Equal(13 * 3600 + 30 * 60 + 15, FunctionToLua.CurDaySecond);

        // 1 March of the year 59, 5:30:15 in the morning.
        Assert.Equal((long)(new DateTime(59, 3, 1, 5, 30, 15) - default(DateTime)).TotalSeconds, FunctionToLua.CurDayTotalSecond);
    }
}
