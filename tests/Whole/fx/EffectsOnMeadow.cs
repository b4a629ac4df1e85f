/*
 * Gives effect tests a way to load and build particles on the meadow and to count what is showing.
 * Build loads the template first and then asks ParticleManager for the effect, so the key is known
 * when the call returns. Load blocks until the pool reports the template complete, or fails after
 * its limit.
 */
namespace Whole.Tests;

/// <summary>Asks for effects as units and scripts do.</summary>
public abstract class EffectsOnMeadow : UnitsOnMeadow
{
    protected const string Short = "Hit_Spark", Looping = "Dust";

    protected static int HandedOut => NewPool.Particle!.ActiveCount;

    /// <summary>Built at once. Gives the key, or 0 when the effect was refused.</summary>
    protected uint Build(string name, Agent? owner = null, Action<SParticleInfo>? change = null)
    {
        Load(name);
        var built = 0u;
        var info = SParticleInfo.Create();
        (info.ParticleObjName, info.Inipos) = (name, new Vector3(1, 2, 3));
        (info.Ower, info.OwerAgent, info.OwerUnitId) = (owner?.Node, owner, owner?.UnitId ?? -1);
        // The callback is the only source of the key: if it does not run before BuildParticle
        // returns, the result stays 0. It answers true only for a key above 0.
        info.HCreateAfterFun = (_, key) => (built = key) > 0;
        change?.Invoke(info);
        ParticleManager.BuildParticle(info);
        return built;
    }

    protected void Load(string effect)
    {
        _ = Battle;
        NewPool.Particle!.BuildPreLoadObj(effect, loadAsync: false, unloadWhenFinish: true, null);
        Until(() => NewPool.Particle.IsPreLoadComplete(effect), effect, 2);
    }

    /// <summary>Its birth has left no effect.</summary>
    protected Agent Quiet(int player, int npcId, float x, float z)
    {
        var unit = Standing(player, npcId, x, z);
        Run(0.7f);
        return unit;
    }

    protected static int Showing(string effect) => Pointer.AllShown(effect).Count();

    protected static void AssertNear(Vector3 expected, Vector3 actual, float within = 0.01f) =>
        Assert.True(Vector3.Distance(expected, actual) <= within, $"{actual} is not {expected}");
}
