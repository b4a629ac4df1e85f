namespace Meridel;

/// <summary>
/// Lets the sun throw shadows on painted ground. The camera of this node looks along the sunlight: whatever it sees
/// keeps the light from the ground behind, whose materials show the camera's picture. One picture lasts, so the
/// camera leaves out what moves.
/// </summary>
public sealed class SunShadows : Component, ICameraDrawn
{
    private const string Keyword = "SHADOWS";

    private static readonly int Map = Shader.Id("_SunMap"), MapX = Shader.Id("_SunMapX"), MapY = Shader.Id("_SunMapY");

    public Material[] Ground = [];
    /// <summary>Width and height of the picture in pixels.</summary>
    public int Size = 1024;

    private RenderTarget? _picture;

    protected override void OnCreated()
    {
        var camera = Node.Get<Camera>()!;
        camera.Target = _picture = new RenderTarget(Size, Size, depthBits: 16);
        if (!_picture.Make())
        {
            // Without a target it would paint over the screen.
            camera.Enabled = false;
            return;
        }

        foreach (var material in Ground)
        {
            material.SetKeyword(Keyword, true);
            material.Set(Map, _picture);
            material.Set(MapX, Row(Node.Right, camera.HalfHeight));
            material.Set(MapY, Row(Node.Up, camera.HalfHeight));
        }
    }

    void ICameraDrawn.CameraDrawn() => Node.Get<Camera>()!.Enabled = false;

    protected override void OnDestroyed()
    {
        foreach (var material in Ground)
        {
            material.SetKeyword(Keyword, false);
            material.Set(Map, null);
        }

        _picture!.Destroy();
    }

    // From a place in the world to one in the picture.
    private Vector4 Row(Vector3 axis, float halfHeight)
    {
        axis /= 2 * halfHeight;
        return new(axis, 0.5f - Vector3.Dot(axis, Node.Position));
    }
}
