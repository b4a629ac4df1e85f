/*
 * Runs Lua code that logs the same error at two depths of recursion, and checks that the deep one
 * alone carries a stack traceback.
 */
namespace Game.Tests;

public sealed class ScriptTraceTests : IDisposable
{
    private readonly TestScripts _scripts = new();

    public ScriptTraceTests() => new Repo().Init();

    public void Dispose()
    {
        Repo.Release();
        _scripts.Dispose();
    }

    [Fact]
    public void An_error_tells_from_how_deep_in_the_scripts_it_came()
    {
        // The recursive call is not returned, so it is no tail call and the Lua stack really grows
        // with the depth.
        _scripts.Run("""
            local function fall(depth)
              if depth == 0 then
                Repo.LogError('unit lost')
              else
                fall(depth - 1)
              end
            end

            fall(2)
            fall(30)
            """);

        _scripts.World.ExpectError("unit lost");
        _scripts.World.ExpectError("unit lost");
        // Index 1 is the older line, from fall(2); index 0 is from fall(30).
        Assert.EndsWith("[E] unit lost\r\n", Repo.GetRecentLog(1));
        Assert.Contains("[E] unit lost\r\n\nstack traceback:\n", Repo.GetRecentLog(0));
    }
}
