namespace Film;

/// <summary>A flight of the camera from one place to another, and from one target to another.</summary>
/// <param name="Opening">Degrees.</param>
internal sealed record Shot(float Seconds, float Opening, Vector3 From, Vector3 To, Vector3 Target, Vector3 LastTarget)
{
    /// <param name="part">How much of the shot has passed.</param>
    public void Show(Camera camera, float part)
    {
        // It neither starts nor stops dead, nor stands still at a cut.
        part = (part + part * part * (3 - 2 * part)) / 2;
        var target = Vector3.Lerp(Target, LastTarget, part);
        camera.FieldOfView = Opening;
        camera.Node.Position = Vector3.Lerp(From, To, part);
        camera.Node.LookAt(target);
        ZoomCam.Instance!.CameraLocalPosition = camera.Node.LocalPosition; // about which blasts shake it
        Ear.Current?.Node.Position = target;
    }
}
