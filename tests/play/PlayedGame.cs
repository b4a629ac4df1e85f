using System.Globalization;

namespace Play.Tests;

/// <summary>
/// One start of the game, from the icon to the end. It is played with mouse and keys alone; what has come of that is asked
/// of the game itself, in Lua (see watcher.lua).
/// </summary>
internal sealed class PlayedGame(Computer computer, Screen screen, LoggedProgram program, string data) : IDisposable
{
    private const float BetweenTaps = 0.35f; // seconds: screens ignore a tap that follows another more closely

    private int _questions;
    private bool _isOver;

    /// <summary>The value of a Lua expression, as text.</summary>
    public string Ask(string expression)
    {
        var question = Path.Combine(Directory.CreateDirectory(Path.Combine(data, "live")).FullName, "question");
        var draft = Path.Combine(data, "question");
        File.WriteAllText(draft, $"{++_questions} {expression}");
        File.Move(draft, question, overwrite: true);

        var start = $"answer {_questions} ";
        return program.Expect(start)[start.Length..];
    }

    public float Number(string expression) => float.Parse(Ask(expression), CultureInfo.InvariantCulture);

    public bool Is(string condition) => Ask($"({condition}) and true") == "true";

    public void Until(string condition) => Wait.For(() => Is(condition), condition, Check);

    /// <summary>Waits until the node of this path is shown.</summary>
    public void Expect(string path) => Until($"shown('{path}')");

    /// <summary>Clicks on a control as soon as it is within reach.</summary>
    public void Press(string path)
    {
        var place = PlaceOf(path);
        Photograph(path.Replace('/', ' '));
        Click(place);
    }

    public void Click(Place place)
    {
        screen.Click(place);
        Rest();
    }

    public void Drag(Place from, Place to)
    {
        screen.Hold(from);
        Rest();
        screen.Move(to with { Y = to.Y + 30 });
        Rest();
        screen.Move(to);
        Rest();
        screen.LetGo();
        Rest();
    }

    /// <summary>Takes back the last thing that was opened; with nothing open the game asks whether to quit.</summary>
    public void PressEscape()
    {
        screen.Press("Escape");
        Rest();
    }

    /// <summary>Of a control, once it is within reach and has come to rest.</summary>
    public Place PlaceOf(string path)
    {
        var (before, now) = ("", "");
        Wait.For(() => ((before, now) = (now, Ask($"placeOf('{path}')"))).now == before && char.IsDigit(now[0]), path, Check);
        return Place.Parse(now);
    }

    public Place GroundAt(float x, float z) => Place.Parse(Ask(FormattableString.Invariant($"groundAt({x}, {z})")));

    /// <summary>Logo and movie end at any key.</summary>
    public void SkipIntro() => program.Expect("watching", meanwhile: () => screen.Press("space"));

    public void Photograph(string name) => computer.Photograph(screen, name);

    /// <summary>The program stands still, as on a machine that is far too busy, until the answer is disposed.</summary>
    public IDisposable Halt() => program.Halt();

    /// <summary>By the cross in the window's frame.</summary>
    public void Close()
    {
        Photograph("end");
        screen.CloseWindow("Meridel");
        ExpectEnd();
    }

    /// <summary>As a crash would end it.</summary>
    public void Kill()
    {
        Check();
        program.Kill();
        _isOver = true;
    }

    /// <summary>By the button that says so.</summary>
    public void Quit(string path)
    {
        screen.Click(PlaceOf(path));
        ExpectEnd();
    }

    private void ExpectEnd()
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
                Photograph("failure");
        }
        finally
        {
            program.Dispose();
        }
    }

    /// <summary>By the game's own clock, so that it holds however slow the frames are.</summary>
    private void Rest() => Until(FormattableString.Invariant($"Clock.RealNow > {Number("Clock.RealNow") + BetweenTaps}"));

    private void Check()
    {
        program.Check();
        computer.CheckServer();
    }
}
