namespace Meridel;

/// <summary>On a narrow screen the camera of this node sees more above and below, so that nothing is lost at the sides.</summary>
public sealed class KeepViewWidth : Component
{
    /// <summary>Width by height of the screen that the camera's field of view is meant for.</summary>
    public float Aspect = 16f / 9;

    private float _fieldOfView;

    protected override void OnCreated()
    {
        _fieldOfView = Node.Get<Camera>()!.FieldOfView;
        App.Resized += Fit;
        Fit();
    }

    protected override void OnDestroyed() => App.Resized -= Fit;

    private void Fit()
    {
        // A window that is folded away has no size.
        if (App.ScreenSize is not { X: > 0, Y: > 0 } screen)
            return;

        var narrower = MathF.Max(1, Aspect * screen.Y / screen.X);
        var halfHeight = MathF.Tan(float.DegreesToRadians(_fieldOfView / 2)) * narrower;
        Node.Get<Camera>()!.FieldOfView = 2 * float.RadiansToDegrees(MathF.Atan(halfHeight));
    }
}
