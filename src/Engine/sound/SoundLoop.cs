namespace Engine;

/// <summary>What the world calls of this folder in each frame.</summary>
internal static class SoundLoop
{
    private static readonly List<Voice> Voices = new(256);
    private static readonly Stack<Voice> Spare = new(256);
    private static SilentOutput? _silence;
    private static Mixer? _mixer; // made with the first sound

    /// <summary>Ear, places and volumes go to the mixer; ends come back.</summary>
    public static void Frame()
    {
        var ear = Ear.Current?.Node;
        for (var i = Voices.Count - 1; i >= 0; i--)
        {
            var voice = Voices[i];
            if (voice.Source is { } source && !source.Sound.Exists())
                source.Stop();

            if (!IsOver(voice))
            {
                Tell(voice, ear);
                continue;
            }

            voice.Source?.Ended();
            voice.Source = null;
            Voices[i] = Voices[^1];
            Voices.RemoveAt(Voices.Count - 1);
            Spare.Push(voice);
        }
    }

    public static void Reset()
    {
        _mixer?.Close();
        _silence?.Dispose();
        (_silence, _mixer) = (null, null);

        // The mixer may still hold these for a moment, so none of them is used again.
        Voices.Clear();
        SoundBus.Reset();
    }

    /// <summary>A new run. It is heard from the end of this frame, with the levels that its source has by then.</summary>
    internal static Voice Begin(SoundSource source, Sound sound, float time)
    {
        // A device takes a while to open, and the first picture comes before the first sound.
        if (_mixer is null)
        {
            var output = World.Running.Options.Front.Sound ?? (_silence = new SilentOutput());
            _mixer = new Mixer(output.Rate);
            output.Start(_mixer.Fill);
        }

        var voice = Spare.TryPop(out var spare) ? spare : new Voice();
        voice.Prepare(source, sound, time, _mixer.Rate);
        Voices.Add(voice);
        return voice;
    }

    /// <summary>Played to its end, faded out, or stopped before the mixer heard of it.</summary>
    private static bool IsOver(Voice voice) => voice.HasEnded || voice is { Source: null, Sent: null };

    private static void Tell(Voice voice, Node? ear)
    {
        var levels = voice.Source?.LevelsFor(ear) ?? voice.Sent!.Value with { Stop = true };
        if (levels != voice.Sent && _mixer!.Send(voice, levels))
            voice.Sent = levels;
    }
}
