namespace Meridel;

// The server owns the energy and caps it. Between two of its values the client counts on.
public sealed partial class RoomPlayer
{
    private const float NearlyZero = 0.0001f;
    private const float LeastToldCorrection = 2.5f; // smaller ones would make the bar jitter

    /// <summary>Gets the whole points.</summary>
    public Action<int>? EnergyChangeEvent = NoListener;

    private readonly FrameLimiter mEnergyFrameLimiter = new(2);
    private float mEnergy;
    private float mEnergyIncreaseTime; // battle time the next refill counts from, 0 = not started
    private ushort mUpdateEnergyFrameNo; // room frame of the server's last value

    /// <summary>Points per second of battle time.</summary>
    public float EnergyIncreaseSpeed { get; set; }

    // The energy of other people's players comes from the server alone.
    private bool RefillsHere => IsLocalPlayer || IsComputer || RecPlay.Instance.IsPlaying;

    /// <summary>Whole points, as the hand shows them.</summary>
    public int GetEnergy() => (int)mEnergy;

    /// <param name="frameNo">The refill begins after this frame.</param>
    public void SetEnergyFromServer(float value, ushort frameNo)
    {
        if (value < -NearlyZero || !float.IsFinite(value))
            return;

        var before = mEnergy;
        mEnergy = value < NearlyZero ? 0 : value;
        mUpdateEnergyFrameNo = frameNo;
        mEnergyIncreaseTime = TsTime.realtimeSinceStartup;
        if (MathF.Abs(mEnergy - before) >= LeastToldCorrection)
            EnergyChangeEvent?.Invoke(GetEnergy());
    }

    public void CheckIncreaseEnergy()
    {
        var now = TsTime.realtimeSinceStartup;
        if (mRoom.mFrameCount <= mUpdateEnergyFrameNo)
        {
            // The server's value is still the newest: count on from now.
            mEnergyIncreaseTime = now;
            return;
        }

        if (!RefillsHere)
            return;

        if (mEnergyIncreaseTime < NearlyZero)
            mEnergyIncreaseTime = now;

        // Less than a point waits; its time keeps adding up.
        var gain = (now - mEnergyIncreaseTime) * EnergyIncreaseSpeed;
        if (gain >= 1)
        {
            mEnergyIncreaseTime = now;
            ChangeEnergy(gain);
        }
    }

    public void ChangeEnergy(float delta)
    {
        mEnergy = MathF.Max(mEnergy + delta, 0);
        EnergyChangeEvent?.Invoke(GetEnergy());
    }
}
