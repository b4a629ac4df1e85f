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
    private bool isshakeCamera, shakeFinish; // a shake has begun; it is over, and the camera is back in its place
    private float frameTime, thisShakeTime, thisDelayTime;

    protected override void OnCreated() => cam = Camera.Main;

    protected override void OnEnabled()
    {
        isshakeCamera = !GameSetting.Instance.PauseShakeScreen && Random.Shared.NextSingle() < ShakeRate;
        shakeFinish = false;
        frameTime = 0;
        thisDelayTime = DelayTime;
        thisShakeTime = ShakeTime;
    }

    protected override void OnDisabled()
    {
        if (isshakeCamera && !shakeFinish)
            PutBack();

        isshakeCamera = false;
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

        if (thisShakeTime <= 0)
            return;

        thisShakeTime -= seconds;
        if (thisShakeTime <= 0)
        {
            PutBack();
            shakeFinish = true;
            return;
        }

        frameTime += seconds;
        if (frameTime <= ShakeInterval)
            return;

        frameTime = 0;
        cam?.Node.Position += new Vector3(Jolt(), 0, Jolt());
    }

    private float Jolt() => (Random.Shared.NextSingle() * 2 - 1) * ShakeDis;

    private void PutBack()
    {
        if (ZoomCam.Instance is { } rig)
            cam?.Node.LocalPosition = rig.CameraLocalPosition;
    }
}
