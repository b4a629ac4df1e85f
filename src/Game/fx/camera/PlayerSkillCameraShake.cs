namespace Meridel;

/// <summary>On the effect of something heavy: shakes the camera whenever it appears. Times are the battle's.</summary>
public sealed class PlayerSkillCameraShake : Component, IFixedStep
{
    public float DelayTime, ShakeTime, ShakeInterval = 0.1f;
    /// <summary>The longest jolt along each axis, in metres.</summary>
    public float ShakeDis = 0.5f;
    /// <summary>The chance that it shakes at all.</summary>
    public float ShakeRate = 1;

    private Camera? cam;
    private bool isshakeCamera;
    private float frameTime, thisShakeTime, thisDelayTime;

    protected override void OnCreated() => cam = Camera.Main;

    protected override void OnEnabled()
    {
        isshakeCamera = !GameSetting.Instance.PauseShakeScreen && Random.Shared.NextSingle() < ShakeRate;
        frameTime = 0;
        thisDelayTime = DelayTime;
        thisShakeTime = ShakeTime;
    }

    protected override void OnDisabled()
    {
        if (isshakeCamera)
            Finish();
    }

    public void FixedStep()
    {
        if (!isshakeCamera || TsTime.IsPause)
            return;

        var seconds = TsTime.deltaTime;
        if (thisDelayTime > 0)
        {
            thisDelayTime -= seconds;
            return;
        }

        thisShakeTime -= seconds;
        if (thisShakeTime <= 0)
        {
            Finish();
            return;
        }

        frameTime += seconds;
        if (frameTime <= ShakeInterval)
            return;

        frameTime = 0;
        cam?.Node.Position += new Vector3(Jolt(), 0, Jolt());
    }

    private float Jolt() => (Random.Shared.NextSingle() * 2 - 1) * ShakeDis;

    private void Finish()
    {
        isshakeCamera = false;
        if (ZoomCam.Instance is { } rig)
            cam?.Node.LocalPosition = rig.CameraLocalPosition;
    }
}
