/*
 * Plays a sound or shows a particle effect at the director's word, with no unit behind it. Sounds
 * are read from the sources' audio folder as WAV files, by name without ending.
 */
using Whole.Tests;

namespace Film;

/// <summary>What no toy causes.</summary>
internal static class Extras
{
    public static void Sound(string name)
    {
        var source = new Node(name).Add<SoundSource>();
        source.Sound = Engine.Sound.FromFile(name, File.ReadAllBytes(Path.Combine(RealPackage.Sources, "audio", $"{name}.wav")));
        source.Play();
    }

    public static void Effect(string name, float x, float y, float z)
    {
        var effect = SParticleInfo.Create();
        effect.ParticleObjName = name;
        effect.Inipos = new(x, y, z);
        ParticleManager.BuildParticle(effect);
    }
}
