/*
 * Checks that a damaged script module is skipped with an error while the rest of its bundle loads.
 * The test writes the registered modules and two enciphered ones into a bundle, runs LoadLua to
 * its end and reads a value from the sound one. LuaModules.All is static, so its entries are
 * copied at construction and put back in Dispose.
 */
namespace Game.Tests;

public sealed class EncipheredPackTests : BundleTest
{
    private readonly KeyValuePair<string, byte[]>[] _modules = [.. LuaModules.All];

    public override void Dispose()
    {
        LuaModules.All.Clear();
        foreach (var (name, text) in _modules)
            LuaModules.All.Add(name, text);

        base.Dispose();
    }

    [Fact]
    public void A_module_with_a_flipped_bit_is_logged_and_the_others_run()
    {
        LuaCrypto.Key = new byte[16];
        var damaged = LuaCrypto.Encrypt("answer = 41"u8.ToArray())!;
        // Only the last byte changes. The marker in front stays whole, so the data still count as
        // enciphered.
        damaged[^1] ^= 1;
        Start();
        Write(Utility.GetMd5Hash("lua"),
        [
            .. _modules.Select(module => ($"assets/restemp/lua/{module.Key.Replace('.', '/')}.lua.bytes", module.Value)),
            ("assets/restemp/lua/damaged.lua.bytes", damaged),
            ("assets/restemp/lua/sound.lua.bytes", LuaCrypto.Encrypt("answer = 42"u8.ToArray())!),
        ]);
        ResourceLoadManager.LuaLoaded = false;

        var load = Meridel.Game.Instance!.Run(ResourceLoadManager.Instance.LoadLua());
        RunUntil(() => load.IsDone);

        LuaScript.Acquire("Sound")!.Get("answer", out int answer, 0);
        Assert.Equal(42, answer);
        Assert.False(LuaModules.All.ContainsKey("damaged"));
        ExpectError("Load lua asset failed, assets/restemp/lua/damaged.lua.bytes");
    }
}
