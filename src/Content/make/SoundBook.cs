namespace Meridel.Content;

/// <summary>The sounds, instruments and pieces of recipes/sounds.json.</summary>
internal sealed record SoundBook(
    Dictionary<string, Layer[]> Sounds,
    Dictionary<string, Layer[]> Instruments,
    Dictionary<string, Piece> Music);

/// <summary>One voice of a sound. Times are seconds, pitches Hz.</summary>
/// <param name="Wave">"sine", "triangle", "square", "saw", "noise" or "string", which is plucked.</param>
/// <param name="Pitch">At the beginning and, where it slides, after <paramref name="Slide"/>.</param>
/// <param name="Ratio">In an instrument: the pitch as a multiple of the note's.</param>
/// <param name="Decay">Until one thousandth is left.</param>
/// <param name="Low">Highs above this are cut; where it moves, the second one is reached after <paramref name="Slide"/>.</param>
/// <param name="High">Lows below this are cut.</param>
/// <param name="Vibrato">Depth as a share of the pitch, and times a second.</param>
internal sealed record Layer(
    string Wave,
    float[]? Pitch = null,
    float Ratio = 1,
    float Slide = 0.1f,
    float Gain = 1,
    float At = 0,
    float Attack = 0.002f,
    float Hold = 0,
    float Decay = 0.2f,
    float[]? Low = null,
    float High = 0,
    float[]? Vibrato = null)
{
    public float End => At + Attack + Hold + Decay;
}

/// <summary>A loop that runs on without a seam.</summary>
/// <param name="Beats">In the whole piece.</param>
/// <param name="Room">How much of it comes back from the walls.</param>
internal sealed record Piece(float Seconds, int Beats, float Room, Part[] Parts);

/// <summary>One player.</summary>
/// <param name="Step">Beats from sign to sign.</param>
/// <param name="Notes">"D4", "D4+A4" together, "." for nothing, "x" for a drum; "|" is only for the eye. Repeats until the end.</param>
internal sealed record Part(string Instrument, float Step, string[] Notes, float Gain = 1);
