namespace Meridel;

public enum RoomFpsStatus { Invalid = -1, Normal, Accelerate, Stop }

// Two clocks set the pace: the engine's scale says how many steps run in a second, the battle clock whether they count.
public sealed partial class Room
{
    public const string SCRIPT_NAME_SetNetworkState = "SetNetworkState";

    private const int CatchUpLag = 6; // frames behind the server
    private const float CatchUpScale = 3, HighestScale = 4.1f, LowestScale = 0.0001f;

    private RoomFpsStatus mFpsStatus;
    private int mAccelerateTargetFrame; // 0 while not catching up

    public bool IsPaused => mFpsStatus == RoomFpsStatus.Stop;

    /// <summary>The connection is lost. A replay needs none.</summary>
    public void Pause()
    {
        if (RecPlay.Instance.IsPlaying)
        {
            TsTime.timeScale = 1;
            return;
        }

        TsTime.timeScale = 0;
        mFpsStatus = RoomFpsStatus.Stop;
    }

    public void ReturnGame() => Pause();

    public void Resume()
    {
        if (RecPlay.Instance.IsPlaying)
            return;

        SetNetWorkState(false);
        RunAt(1);
        mFpsStatus = RoomFpsStatus.Normal;
    }

    public void Accelerate(int nTargetFrame)
    {
        SetNetWorkState(false);
        if (RecPlay.Instance.IsPlaying)
            return;

        mAccelerateTargetFrame = nTargetFrame;
        RunAt(CatchUpScale);
        mFpsStatus = RoomFpsStatus.Accelerate;
    }

    /// <summary>0 holds the battle; the interface goes on.</summary>
    public void ChangeTimeScale(float fTimeScale)
    {
        switch (fTimeScale)
        {
            case <= LowestScale:
                Clock.Scale = 1;
                TsTime.timeScale = 0;
                break;
            case <= HighestScale:
                RunAt(fTimeScale);
                break;
        }
    }

    /// <summary>Decides at each key frame whether to catch up.</summary>
    public void DealFpsStatus()
    {
        if (mKeyFrameNoFromServer == 0)
            return;

        // Against the computer nobody else has seen the missed frames: they are left out.
        var lag = mKeyFrameNoFromServer - mFrameCount;
        if (mIsContainAI)
            mStartKeyFrameNo += lag;

        if (!mIsContainAI && lag >= CatchUpLag && !IsEnd)
            Accelerate(mKeyFrameNoFromServer);
        else
            Resume();
    }

    public void CheckFpsStatus()
    {
        if (mAccelerateTargetFrame <= mFrameCount)
            Resume();
    }

    public void SetNetWorkState(bool bIsShow) => mScript?.Action(SCRIPT_NAME_SetNetworkState, bIsShow);

    private static void RunAt(float scale)
    {
        Clock.Scale = scale;
        TsTime.timeScale = 1;
    }
}
