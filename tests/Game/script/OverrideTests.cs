using Engine.Tests;
using Meridel;

namespace Game.Tests;

public class OverrideTests : IDisposable
{
    private readonly TestScripts _scripts = new();

    public void Dispose() => _scripts.Dispose();

    [Fact]
    public void Dump()
    {
        var f = typeof(OverrideSlots).GetFields(System.Reflection.BindingFlags.NonPublic | System.Reflection.BindingFlags.Static);
        File.WriteAllLines("/tmp/lab/script.slots.txt", f.Select(x => x.Name));
    }

    [Fact]
    public void A_static_method_an_overloaded_one_with_out_and_a_property_are_replaced()
    {
        _scripts.Run("""
            ScriptOverrides.Set('FunctionToLua.GetHighBitData', function(number) return number + 1 end)
            ScriptOverrides.Set('FunctionToLua.get_UINT_MAX', function() return 7 end)
            ScriptOverrides.Set('Mathfx.Raycast(Ray,ref RayHit)', function(ray) return true, nil end)
            """);
        Assert.Equal(3, FunctionToLua.GetHighBitData(2));
        Assert.Equal(7u, FunctionToLua.UINT_MAX);
        Assert.True(Mathfx.Raycast(default, out var hit));
    }
}
