/*
 * Checks which events reach the file at EventFile.Location, and how the service settings become
 * the attribution config. The constructor starts the reporter component and then empties the
 * ground by deleting the file, so a test finds just the events of its own calls. Most tests call a
 * logging method and compare the whole of Written(), which also catches an event too many. Events
 * are JSON lines, added to the file in the order of the calls.
 */
using System.Text.Json;
using static Meridel.CrashReporterInitialize;
using static Meridel.ENUM_TABLE_TYPE;

namespace Game.Tests;

public sealed class EventTests : TestGame
{
    private readonly Node _reporter = new("Reporter");

    public EventTests()
    {
        _reporter.Add<CrashReporterInitialize>();
        // A frame passes before the file is deleted, so that anything written while the component
        // starts is gone too. File.Delete does not mind a missing file.
        Frame();
        File.Delete(EventFile.Location);
    }

    public override void Dispose()
    {
        _reporter.DestroyNow();
        base.Dispose();
    }

    /// <summary>
    /// Android takes id 1 and its own secret, Linux id 2 and the other one. 4000000000 is more than
    /// an int can hold, so the secret's numbers must be read as uint.
    /// </summary>
    [Theory]
    [InlineData(Platform.Android, 1, 4_000_000_000)]
    [InlineData(Platform.Linux, 2, 5u)]
    public void Attribution_gets_the_secret_of_its_platform(Platform platform, int id, uint first)
    {
        ServiceSettings.Read(JsonElement.Parse("""
            { "AttributionToken": "abc", "AndroidAttributionSecret": [4000000000, 2, 3, 4], "OtherAttributionSecret": [5, 6, 7, 8] }
            """));

        var config = AdjustSDK.ConfigFor(platform);

        Assert.Equal(("abc", id, first), (config.AppToken, config.SecretId, config.Secret[0]));
        // The settings are read through a static class, so what was read above would outlast this
        // test if nothing were read after it.
        ServiceSettings.Read(JsonElement.Parse("{}"));
    }

    [Fact]
    public void Each_event_has_the_names_that_the_service_knows()
    {
        SetUserPropertyForSignUp("guest");
        LogEventForLogin();
        LogEventForSignUp("way", "guest");
        LogEventForLegion(7, joinOrLeave: false);
        LogEventForLevelUp(7, 8);
        LogEventForRankChange(5, 3);
        // The score event carries the difference, 1180 - 1200 = -20, whereas the rank event above
        // carries the new rank, 3.
        LogEventForCompScoreChange(1200, 1180);
        // The sign of the amount picks the event, spend for -50 and get for 30; the flag picks the
        // currency, gold when true and gem when false.
        LogEventForMoneyChange(-50, 12, goldOrDiamond: false);
        LogEventForMoneyChange(30, 4, goldOrDiamond: true);

        Assert.Equal(
        [
            """user_property {"sign_up_method":"guest"}""",
            "login {}",
            """sign_up {"way":"guest"}""",
            """group_join_leave {"group_id":7,"action":"leave"}""",
            """level_up {"old_level":7,"new_level":8}""",
            """arena_change {"arena_id":3,"action":"down"}""",
            """league_point {"arena_id":-20,"action":"down"}""",
            """spend_virtual_currency {"item_name":12,"virtual_currency_name":"gem","value":-50}""",
            """get_virtual_currency {"item_name":4,"virtual_currency_name":"gold","value":30}""",
        ], Written());
    }

    [Fact]
    public void What_has_not_changed_is_no_event()
    {
        LogEventForLevelUp(7, 7);
        LogEventForRankChange(3, 3);
        // A rank of 0 on either side gives no event, although 0 and 5 differ.
        LogEventForRankChange(0, 5);
        LogEventForRankChange(5, 0);
        LogEventForMoneyChange(0, 12, goldOrDiamond: true);

        Assert.Empty(Written());
    }

    /// <summary>
    /// A sports stage names the kind of enemy, a story stage the last column of its table row, and
    /// a championship falls to the undefined type with an empty item. Results 1, 2 and 5 read win,
    /// lose and draw.
    /// </summary>
    [Theory]
    [InlineData(StageType.Sports, true, 1, "pvp", "bot", "win")]
    [InlineData(StageType.Sports, false, 5, "pvp", "user", "draw")]
    [InlineData(StageType.Story, false, 2, "stage", "castle", "lose")]
    [InlineData(StageType.Championship, false, 1, "Undefined-5", "", "win")]
    public void A_battle_is_named_by_its_stage(int stageType, bool isEnemyRobot, int result, string type, string item, string end)
    {
        TestTables.Load(ENUM_TABLE_STAGE, $"1\t{stageType}\tscene\tdata\tcastle");

        LogEventForBattleContent(1, isEnemyRobot, result);

        Assert.Equal([$$"""select_content {"content_type":"{{type}}","item_id":"{{item}}","result":"{{end}}"}"""], Written());
    }

    [Fact]
    public void A_battle_on_an_unknown_stage_is_no_event()
    {
        LogEventForBattleContent(999, false, 1);

        ExpectError("Can not get state data for firebase!");
        Assert.Empty(Written());
    }

    /// <summary>
    /// The currency decides which sign groups digits and which marks the fraction: the point in
    /// "1.234,56" is dropped for BRL and the comma becomes the point, while USD drops the comma of
    /// "1,204.99".
    /// </summary>
    [Theory]
    [InlineData("₫23,000", "VND", "23000")]
    [InlineData("R$ 1.234,56", "BRL", "1234.56")]
    [InlineData("$4.99", "USD", "4.99")]
    [InlineData("US$1,204.99", "USD", "1204.99")]
    public void Prices_are_read_as_their_currency_writes_them(string price, string currency, string amount)
    {
        AdjustSDK.TrackRevenue("abc123", price, currency);

        Assert.Equal([$$"""abc123 {"revenue":{{amount}},"currency":"{{currency}}"}"""], Written());
    }

    [Theory]
    [InlineData("free")]
    [InlineData("1.2.3")]
    public void A_price_that_is_no_number_is_not_tracked(string price)
    {
        // Both trackers must fail before they write, as the file is still empty afterwards.
        Assert.Throws<FormatException>(() => AdjustSDK.TrackRevenue("abc123", price, "USD"));
        Assert.Throws<FormatException>(() => FbLogEventForPurchase(price, "USD", "gems"));
        Assert.Empty(Written());
    }

    /// <summary>"name {values}" of each line.</summary>
    internal static string[] Written() => !File.Exists(EventFile.Location) ? [] : [.. File.ReadLines(EventFile.Location).Select(line =>
    {
        // The name prints without its quotes, while GetRawText keeps the values as they stand in
        // the file, so number format and field order are compared too. Both end up in a new
        // string, which outlives the document.
        using var written = JsonDocument.Parse(line);
        return $"{written.RootElement.GetProperty("name")} {written.RootElement.GetProperty("values").GetRawText()}";
    })];
}
