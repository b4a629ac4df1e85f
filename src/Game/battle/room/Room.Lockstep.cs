using System.Collections;

namespace Meridel;

// Lockstep: two people who fight each other see the same battle, to the last bit. Both games simulate all units, from the
// same start and with the same random numbers, and take nothing from outside but the server's key frames. One rule keeps
// them together: what a key frame brings is carried out three steps after its number, in every game. So none goes on
// before it has the key frame of that step. Who was away fights the missed part by himself, and a replay fights it all.
public sealed partial class Room
{
    private const int KeyFrameDelay = 3; // steps in which a key frame may be under way
    private const float FastestScale = 60;
    private const int LongestSetUp = 300; // steps; a stage that lacks something does not hold the fight up for good

    private int mSetUpSteps;
    private bool mIsSetUp, _hasReportedLastStep;

    /// <summary>The games keep together. Else key frames take effect as they come, and set a game right that has strayed.</summary>
    public bool IsLockstep => TurnLength > 0;

    /// <summary>Frames from one key frame to the next; 0 without lockstep.</summary>
    public int TurnLength => mCreateData?.TurnLength ?? 0;

    /// <summary>A replay without lockstep may stray from its battle, so its units die when the recording says so.</summary>
    internal static bool HasRecordedDeaths => RecPlay.Instance.IsPlaying && Current is not { IsLockstep: true };

    /// <summary>It races through its past behind the loading screen, and makes no sound.</summary>
    internal static bool IsUnseen { get; private set; }

    // The step before that of the next key frame.
    private int EndOfTurn => (mKeyFrameNoFromServer / TurnLength + 1) * TurnLength + KeyFrameDelay - 1;

    private bool HasJustCaughtUp => mFpsStatus == RoomFpsStatus.Accelerate && mFrameCount >= mAccelerateTargetFrame;

    private bool KeepsTogether => IsFighting && IsLockstep && !RecPlay.Instance.IsPlaying;

    // The last key frame has come.
    private bool IsTimeUp => FightingTime > 0 && (mKeyFrameNoFromServer + 1) * Clock.StepLength > FightingTime;

    /// <summary>
    /// False while the stage is being set up. A tower that is born in the middle of the fight does not freeze or flinch, and
    /// the one in the other game does.
    /// </summary>
    public bool MayBegin => !IsLockstep || !IsPrepare || mIsSetUp;

    /// <summary>False while the other game may still be behind this one's last turn.</summary>
    public bool MayEnd => !KeepsTogether || IsPaused || mFrameCount >= EndOfTurn;

    /// <summary>False holds the battle: no unit moves, no clip goes on.</summary>
    internal static bool MayStep()
    {
        if (Current is not { IsFighting: true } room)
            return true;

        if (RecPlay.Instance.IsPlaying)
        {
            RecPlay.Instance.EndIfOver();
            return true;
        }

        if (!room.IsLockstep && !room.IsTimeUp)
            return true;

        if (room.IsPaused)
            return false;

        // Else the rest of a fast frame would lead it to the end of the turn, to wait there.
        if (room.HasJustCaughtUp)
        {
            room.Resume();
            return false;
        }

        if (room.IsLockstep && room.mFrameCount < room.EndOfTurn)
            return true;

        if (room.IsTimeUp)
            room.ReportLastStep();

        room.CheckReConnect(); // the tiers, which ask else, stand still
        return false;
    }

    /// <summary>Behind the loading screen: who has started his game anew fights the battle again from its first frame.</summary>
    internal IEnumerator CatchUpUnseen()
    {
        var life = Life;
        try
        {
            while (IsLockstep && (IsPaused || mFpsStatus == RoomFpsStatus.Accelerate) && Life == life)
            {
                // Each key frame that comes meanwhile sets the scale anew.
                IsUnseen = IsFighting;
                if (IsFighting)
                    Clock.Scale = FastestScale;

                yield return null;
            }
        }
        finally
        {
            IsUnseen = false;
        }
    }

    // Who has won is seen here, and nowhere else. Each key frame asks for it anew: another one may follow the last and lead
    // on, and after a lost connection the server tells the last one again.
    private void ReportLastStep()
    {
        if (_hasReportedLastStep)
            return;

        _hasReportedLastStep = true;
        foreach (var player in mPlayers)
        {
            foreach (var entry in player.Units)
                entry.Unit.Agent?.SyncFlag(SyncNpcInfoFlag.CurHp); // also what was lost with a connection
        }

        SendUpdateUnitInfo();
    }

    // Asked before the units' step, so that they have one more to settle.
    private void LookAtStage() =>
        mIsSetUp = ++mSetUpSteps > LongestSetUp || mPlayers.TrueForAll(static player => player.IsSetUp);

    // What the games have done before, loading and waiting, differs.
    private void BeginAlike()
    {
        GlobalManager.BeginBeat();
        TsTime.BeginFight();
        Chance.Seed((int)(RoomId % int.MaxValue) + 1);
    }

    // The first one sets the stage up, before frames count.
    private bool MustWait(int keyFrame) => IsLockstep && keyFrame > 0 && mFrameCount < keyFrame + KeyFrameDelay;
}
