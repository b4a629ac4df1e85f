namespace Engine;

public static class Movie
{
    public static IWaitable Play(string file, bool endsOnTouch = true) => throw null!;
}
