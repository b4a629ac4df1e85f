namespace Play.Tests;

internal static class Wait
{
    /// <summary>Looks about once in a frame of the game, until patience ends or the check throws.</summary>
    public static void For(Func<bool> isDone, string what, Action? check = null) => Patience.Until(isDone, check, what, pause: 15);
}
