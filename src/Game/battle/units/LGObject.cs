namespace Meridel;

/// <summary>What lives on a battlefield and has a part in its steps.</summary>
public class LGObject : Component
{
    public virtual void FrameMove(FPS_INTERVAL fpsInterval) { }
}
