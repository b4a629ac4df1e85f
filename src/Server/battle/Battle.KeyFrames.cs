namespace Meridel.Server;

// The beat of a battle: a key frame every 30 frames, also an empty one, by which the games know that the server lives.
internal sealed partial class Battle
{
    private const int KeyFramePeriod = 30;
    private const int BirthLead = 3; // frames by which two games have both heard of a birth

    private readonly Alarm _nextKeyFrame;
    private int _lastKeyFrame;

    private int LastFrame => BattleClock.FrameAt(TimeSpan.FromSeconds(_seconds));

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
            EndOnTime();
            return;
        }

        _board.Produce(_clock.Frame);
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

    // Numbers rise strictly.
    private void SendKeyFrame() => SendKeyFrame(Math.Max(_clock.Frame, _lastKeyFrame + 1));

    private void SendKeyFrame(int number)
    {
        if (IsForTwo)
            _board.LevelBases();

        var birthFrame = IsForTwo && Phase == RoomStatus.Fighting ? number + BirthLead : number;
        var body = BodyOf(new KeyFrame((ushort)number, _board.TakeEvents((ushort)birthFrame)).Write);
        _lastKeyFrame = number;
        _recording.AddKeyFrame(number, body);
        foreach (var seat in Humans)
        {
            seat.Relayed = 0;
            seat.Tell(KeyFrame.Id, body);
        }
    }
}
