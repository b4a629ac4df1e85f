namespace Play.Tests;

/// <summary>One start of the game, from the icon to the end.</summary>
internal sealed class PlayedGame(Computer computer, LoggedProgram program) : IDisposable
{
    private bool _isOver;

    /// <summary>Waits until the place looks as it should.</summary>
    public void Expect(Spot spot) => Wait.For(() => IsThere(spot), spot.Name, Check);

    /// <summary>Clicks on it as soon as it is there.</summary>
    public void Press(Spot spot)
    {
        Expect(spot);
        computer.Photograph(spot.Name);
        computer.Screen.Click(spot.X, spot.Y);
    }

    /// <summary>In the open panel: a card comes into the deck, another goes out, and the server stores that.</summary>
    public void ChangeDeck()
    {
        Press(Spot.Frost);
        Press(Spot.IntoDeck);
        Press(Spot.LastInDeck);
        Expect(Spot.Saved);
    }

    /// <summary>Takes back the last thing that was opened; with nothing open the game asks whether to quit.</summary>
    public void PressEscape() => computer.Screen.Press("Escape");

    /// <summary>An area, once nothing moves there any more.</summary>
    public byte[] LookAt(Area area)
    {
        var colors = computer.Screen.Look(area);
        var same = 0;
        Wait.For(
            () =>
            {
                var now = computer.Screen.Look(area);
                same = now.AsSpan().SequenceEqual(colors) ? same + 1 : 0;
                colors = now;
                return same == 5;
            },
            "an end of motion", Check);
        return colors;
    }

    /// <summary>Waits until an area looks as it did then.</summary>
    public void ExpectLook(Area area, byte[] colors) =>
        Wait.For(() => computer.Screen.Look(area).AsSpan().SequenceEqual(colors), "the known picture", Check);

    /// <summary>By the cross in the window's frame.</summary>
    public void Close()
    {
        computer.Photograph("end");
        computer.Screen.CloseWindow("Meridel");
        ExpectEnd();
    }

    public void ExpectEnd()
    {
        program.ExpectEnd();
        computer.CheckServer();
        _isOver = true;
    }

    public void Dispose()
    {
        try
        {
            if (!_isOver)
                computer.Photograph("failure");
        }
        finally
        {
            program.Dispose();
        }
    }

    private void Check()
    {
        program.Check();
        computer.CheckServer();
    }

    private bool IsThere(Spot spot)
    {
        const int Tolerance = 16; // a button under the mouse is a little brighter
        var colors = computer.Screen.Look(new(spot.X, spot.Y, 1, 1));
        return Math.Abs(colors[0] - (spot.Color >> 16)) < Tolerance
            && Math.Abs(colors[1] - (spot.Color >> 8 & 255)) < Tolerance
            && Math.Abs(colors[2] - (spot.Color & 255)) < Tolerance;
    }
}
