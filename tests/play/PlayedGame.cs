namespace Play.Tests;

/// <summary>One start of the game, from the icon to the end.</summary>
internal sealed class PlayedGame(Computer computer, LoggedProgram program) : IDisposable
{
    private bool _isOver;

    /// <summary>Waits until there is a picture at all.</summary>
    public void ExpectPicture()
    {
        Wait.For(() => computer.Screen.Look(0, 0, 1280, 720).Any(color => color > 0), "the first picture", program.Check);
        computer.Photograph("first picture");
    }

    public void Close()
    {
        computer.Screen.CloseWindow("Meridel");
        program.ExpectEnd();
        _isOver = true;
    }

    public void Dispose()
    {
        if (!_isOver)
            computer.Photograph("failure");

        program.Dispose();
    }
}
