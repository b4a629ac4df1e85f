namespace Meridel;

/// <summary>Keeps a quad before the camera large enough for the screen. It is made for 16:9.</summary>
public sealed class CameraQuadScaler : Component
{
    private const float MadeFor = 16 / 9f;

    private Vector3 m_OriginalScale = Vector3.One;

    protected override void OnCreated() => m_OriginalScale = Node.LocalScale;

    protected override void OnEnabled()
    {
        App.Resized += Fit;
        Fit();
    }

    protected override void OnDisabled() => App.Resized -= Fit;

    private void Fit()
    {
        var ratio = App.ScreenSize.X / App.ScreenSize.Y / MadeFor;
        Node.LocalScale = m_OriginalScale * MathF.Max(ratio, 1 / ratio);
    }
}
