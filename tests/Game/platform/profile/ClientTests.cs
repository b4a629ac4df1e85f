/*
 * Checks the change handlers of the shared Client and the test for the renamed flag.
 */
namespace Game.Tests;

public sealed class ClientTests : IDisposable
{
    private readonly Client _client = Client.Instance;

    public void Dispose()
    {
        // Client.Instance outlives the test. The handlers are cleared first, so that resetting the
        // values reaches no listener of the test.
        _client.ChangeGoldHandler = _client.ChangeLevelHandler = () => { };
        _client.Gold = 0;
        _client.Level = 1;
    }

    [Fact]
    public void Listeners_hear_of_every_store_and_read_the_new_value()
    {
        var heard = new List<long>();
        _client.ChangeGoldHandler += () => heard.Add(_client.Gold);
        _client.ChangeLevelHandler += () => heard.Add(_client.Level);

        _client.Gold = 100;
        _client.ChangeGold(-30);
        _client.ChangeGold(-130);
        _client.Level = 7;
        _client.Level = 7;

        // Gold may fall below zero, 70 - 130 = -60, and storing level 7 twice is heard twice.
        Assert.Equal([100, 70, -60, 7, 7], heard);
    }

    /// <summary>
    /// The fourth bit is worth 8: 9 is 8 + 1, 4 lacks it, and -8 has it in two's complement.
    /// </summary>
    [Theory]
    [InlineData(9, true)]
    [InlineData(4, false)]
    [InlineData(-8, true)]
    public void A_renamed_player_has_the_fourth_bit(int flag, bool renamed) => Assert.Equal(renamed, RoleFlag.CheckRoleFlag(flag));
}
