namespace Meridel;

/// <summary>Shows the effects of units, projectiles and scripts. Nobody asks for one yet.</summary>
public static class ParticleManager
{
    private static readonly Dictionary<string, CHitEffectCount> _HitEffectCount = [];

    public static void Startup() { }

    /// <summary>After every frame.</summary>
    internal static void LateUpdate() { }

    /// <summary>No unit shows more hit effects of this name at once.</summary>
    public static void InitAddLimit(string szEffecName, byte yCount) =>
        _HitEffectCount[szEffecName] = new CHitEffectCount { MaxCount = yCount };

    public static void Release() { }

    public static void ShutDown() => Release();

    private sealed class CHitEffectCount
    {
        public byte MaxCount;
    }
}
