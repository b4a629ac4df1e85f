namespace Meridel.Server;

// The beat of a battle: a key frame in every period, also an empty one, by which the games know that the server lives.
// Between people it ends a turn, beyond which no game goes before it has come. So the turns are short.
internal sealed partial class Battle
{
    private const int Turn = 6, LongestSilence = 30; // frames

    private readonly Alarm _nextKeyFrame;
    private int _lastKeyFrame;

    private int KeyFramePeriod => IsForTwo ? Turn : LongestSilence;

    // Between people the end of a turn, so that the last key frame, and no other, has this number or a higher one.
    private int LastFrame
    {
        get
        {
            var frame = BattleClock.FrameAt(TimeSpan.FromSeconds(_seconds));
            return IsForTwo ? (frame + Turn - 1) / Turn * Turn : frame;
        }
    }

    private void AwaitKeyFrame()
    {
        var frame = Math.Min((_lastKeyFrame / KeyFramePeriod + 1) * KeyFramePeriod, LastFrame);
        if (_clock.IsRunning)
            _nextKeyFrame.Set(BattleClock.TimeOf(frame) - _clock.Elapsed);
        else
            _nextKeyFrame.Stop();
    }

    private void OnKeyFrameDue()
    {
        if (_clock.Frame >= LastFrame)
        {
            EndTime();
            return;
        }

        _board.Produce(_clock.Frame, within: KeyFramePeriod / 2);
        SendKeyFrame();
        TellFullEnergy();
        AwaitKeyFrame();
    }

    // At least one: a replay lasts until its last key frame.
    private void SendLastKeyFrames()
    {
        do
            SendKeyFrame();
        while (_board.HasEvents);
    }

    // Numbers rise strictly. Between people each ends a turn, also the last one, which comes early: a game may be up to
    // there before it hears of it.
    private void SendKeyFrame()
    {
        var turn = IsForTwo ? Turn : 1;
        SendKeyFrame(Math.Max(_clock.Frame / turn, _lastKeyFrame / turn + 1) * turn);
    }

    private void SendKeyFrame(int number)
    {
        if (IsForTwo)
            _board.LevelBases();

        var body = BodyOf(new KeyFrame((ushort)number, _board.TakeEvents((ushort)number)).Write);
        _lastKeyFrame = number;
        _recording.AddKeyFrame(number, body);
        foreach (var seat in Humans)
            seat.Tell(KeyFrame.Id, body);
    }
}
