namespace Engine;

/// <summary>A clip as JSON files write it, for the interface. Models bring their own.</summary>
internal sealed class ClipRecord
{
    public float Length, FrameRate = 30;
    public bool Loops;
    public Track[] Tracks = [];
    public Event[] Events = [];

    public sealed class Track
    {
        /// <summary>"A/B" below the player, and there "Type.Member" of a component, or "position", "rotation", "scale".</summary>
        public string Node = "", Member = "";
        public KeyBlend Blend;
        /// <summary>[time, value]; vectors and colours take up to four values.</summary>
        public float[][] Keys = [];
    }

    public sealed class Event
    {
        public float Time;
        public string Name = "";
        public string? Argument;
    }

    public Clip ToClip(string name)
    {
        var tracks = Array.ConvertAll(Tracks, track => new ClipTrack(track.Node, track.Member, Array.ConvertAll(track.Keys, ReadKey), track.Blend));
        var clip = Clip.FromTracks(name, Length, FrameRate, Loops, tracks);
        foreach (var e in Events)
            clip.AddEvent(e.Time, e.Name, e.Argument);

        return clip;
    }

    private static ClipKey ReadKey(float[] numbers)
    {
        if (numbers.Length is < 2 or > 5)
            throw new InvalidDataException($"a key has {numbers.Length} numbers in place of 2 to 5");

        var value = Vector4.Zero;
        for (var i = 1; i < numbers.Length; i++)
            value[i - 1] = numbers[i];

        return new ClipKey(numbers[0], value);
    }
}
