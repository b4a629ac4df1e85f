namespace Meridel;

/// <summary>Knows in which clip a weapon leaves a trail. Drawing one is up to scripts.</summary>
public sealed class Weapon : Component, IClipEvents
{
    public string _trailAnimName = "";
    public bool _trailActivate;

    public void ActivateTrail(string animName)
    {
        _trailAnimName = animName;
        _trailActivate = true;
    }

    /// <summary>The trail of another clip stays.</summary>
    public void DeactivateTrail(string animName)
    {
        if (animName == _trailAnimName)
            DeactivateTrail();
    }

    public void DeactivateTrail()
    {
        if (!_trailActivate)
            return;

        _trailActivate = false;
        _trailAnimName = "";
    }

    public void StopTrailSmoothly(float fadeTime, string animName) => DeactivateTrail(animName);

    /// <summary>All that a clip may call; its argument is the clip's name.</summary>
    void IClipEvents.ClipEvent(string name, object? argument)
    {
        switch (name, argument)
        {
            case (nameof(ActivateTrail), string clip): ActivateTrail(clip); break;
            case (nameof(DeactivateTrail) or nameof(StopTrailSmoothly), string clip): DeactivateTrail(clip); break;
            case (nameof(DeactivateTrail), null): DeactivateTrail(); break;
        }
    }
}
