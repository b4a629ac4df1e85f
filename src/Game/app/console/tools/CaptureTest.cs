namespace Meridel;

/// <summary>At each press of the pointer, saves what the camera of this node has drawn on its target as "Capture.png".</summary>
public sealed class CaptureTest : Component, IEveryFrame, ICameraDrawn
{
    private const int MostWidth = 7000, MostHeight = 2000; // pixels

    /// <summary>A picture is taken when the camera has drawn next.</summary>
    public bool _cap;

    public void Capture()
    {
        if (Node.Get<Camera>()?.Target.OrNull() is not { } target || !target.Make())
        {
            Repo.LogError($"No picture is taken: {Name} has no camera with a target");
            return;
        }

        var before = Draw.Target;
        var picture = new Texture(Math.Min(target.Width, MostWidth), Math.Min(target.Height, MostHeight));
        try
        {
            Draw.Target = target;
            picture.Capture(new Rect(0, 0, picture.Width, picture.Height));
            AtomicFile.Write(OwnFolders.Replaceable(Utility.GetCaptureFile("Capture.png")), picture.EncodePng());
            Repo.LogError("Capture finish");
        }
        finally
        {
            Draw.Target = before;
            picture.DestroyNow();
        }
    }

    void IEveryFrame.EveryFrame() => _cap |= Input.TouchCount > 0 && Input.GetTouch(0).Phase == TouchPhase.Began;

    void ICameraDrawn.CameraDrawn()
    {
        if (!_cap)
            return;

        _cap = false;
        Capture();
    }
}
