namespace Meridel;

/// <summary>
/// Paints the shadows of a scene once: its camera looks along the sunlight, and whatever it sees keeps the sun from the
/// ground behind. The ground's materials show that picture.
/// </summary>
public sealed class SunShadows : Component, ICameraDrawn
{
    private static readonly int Map = Shader.Id("_SunMap"), MapX = Shader.Id("_SunMapX"), MapY = Shader.Id("_SunMapY"), Shadow = Shader.Id("_Shadow");

    public Camera? m_Camera;
    public Material[] m_Ground = [];
    /// <summary>Of the picture, in pixels.</summary>
    public int m_Size = 1024;

    protected override void OnCreated()
    {
        var node = Node;
        m_Camera!.Target = new RenderTarget(m_Size, m_Size, depthBits: 16);
        foreach (var material in m_Ground)
        {
            material.Set(Shadow, 1);
            material.Set(Map, m_Camera.Target);
            material.Set(MapX, Row(node.Right));
            material.Set(MapY, Row(node.Up));
        }
    }

    // From a place in the world to one in the picture.
    private Vector4 Row(Vector3 axis)
    {
        var scale = 0.5f / m_Camera!.HalfHeight;
        return new(axis * scale, 0.5f - Vector3.Dot(axis, Node.Position) * scale);
    }

    void ICameraDrawn.CameraDrawn() => m_Camera!.Enabled = false;

    protected override void OnDestroyed()
    {
        foreach (var material in m_Ground)
        {
            material.Set(Shadow, 0);
            material.Set(Map, null);
        }

        m_Camera?.Target?.Destroy();
    }
}
