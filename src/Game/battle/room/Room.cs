namespace Meridel;

public enum RoomStatus { Invalid, Connecting, Loading, FightPrepare, Fighting, FightEnd }

/// <summary>A battle. No server offers one yet, so there is never a current room.</summary>
public sealed partial class Room : NewObject
{
    /// <summary>Seconds by which key frames came late, and how many did.</summary>
    public float mDelayTotal, mCurrentDelayTime;
    public int mDelayCount;

    internal RoomStatus mStatus;

    public static Room? Current { get; internal set; }

    public static bool HasCombat() => Current is { IsFighting: true };

    /// <summary>The tutorial's battle.</summary>
    public bool IsGuideScene => false;
    public bool IsFighting => mStatus == RoomStatus.Fighting;
    public bool IsEnd => mStatus == RoomStatus.FightEnd;

    public RoomStatus GetStatus() => mStatus;

    public override void Init() => Clear();

    public override void Clear()
    {
        mStatus = RoomStatus.Invalid;
        mDelayTotal = mCurrentDelayTime = 0;
        mDelayCount = 0;
    }

    internal static void Update(FPS_INTERVAL fpsInterval) { }

    /// <summary>Ends the battle and leaves for the city.</summary>
    public static void Destroy()
    {
        if (Repo.IsUI)
            Repo.LogWarning("Room.Destroy");

        DestoryRoom();
        SceneManager.Instance.GotoScene(SceneType.City);
    }

    public static void DestoryRoom()
    {
        if (Current is null)
        {
            if (Repo.IsLog)
                Repo.Log("Duplicate destroy room");

            return;
        }

        NewObjectPoolManager.Instance.RoomPool.ReturnObject(Current);
        Current = null;
        GlobalManager.ResumeTimeScale();
        LGObjectManager.Clear();
    }
}
