/*
 * Makes what the ripple needs and takes it down again. Initialize goes through cameras, material
 * and size in that order, because FitToScreen uses the camera and the mesh holder of the first two
 * steps. A step that fails logs the reason and leaves m_bInitialize false, which makes
 * StartHeatDistortion refuse. Once set up, a change of the window only stops the ripple and
 * repeats FitToScreen.
 */
namespace Meridel;

// The second camera, the grid and the texture: made once, and fitted to the window.
public sealed partial class PzHeatDistortionCheap
{
    private const float m_fMeshVertexZ = 1;
    private const int LongestLimitedSide = 512; // pixels

    public int m_meshVertexPerWidth = 21, m_meshVertexPerHeight = 11;
    public bool m_limitRenderTextureSize, m_useAspectRatioCorrect;
    /// <summary>The texture is borrowed while something ripples; else it is kept.</summary>
    public bool m_useTemporaryRenderTexture = true;
    /// <summary>How much later than the main camera the grid is drawn.</summary>
    public int m_cameraDepthAdditive = 1;

    private Camera? m_cMainCamera, m_cLocalCamera;
    private MeshDrawable? m_cMeshRenderer;
    private Material? m_cMaterial;
    private RenderTarget? m_cRenderTexture;
    private int m_nRtWidth, m_nRtHeight;
    private bool m_bInitialize, _drawsOnTextures;

    public bool IsInitialized() => m_bInitialize;

    public void Initialize()
    {
        // Does nothing after a success; after a failure, another call starts again from the first
        // step.
        if (m_bInitialize || !SetUpCameras() || !SetUpMaterial() || !FitToScreen())
            return;

        // The question compiles the shader, which would be a hitch in a fight.
        _drawsOnTextures = Draw.SupportsEffects && m_cMaterial!.Shader.IsSupported;
        Draw.Warm(Node);
        App.Resized += OnResized;
        m_bInitialize = true;
    }

    protected override void OnStarted() => Initialize();

    // Nobody would count the time down.
    protected override void OnDisabled() => StopHeatDistortion();

    protected override void OnDestroyed()
    {
        // Removing a handler that was never added does nothing, so this also works when Initialize
        // failed.
        App.Resized -= OnResized;
        m_cRenderTexture?.Destroy();
        m_cRenderTexture = null;
        m_cMeshRenderer?.Mesh?.Destroy();
        m_bInitialize = false;
    }

    private void OnResized()
    {
        // Stopping comes first: the main camera may be drawing into the texture that FitToScreen
        // destroys, and a borrowed one has the old size.
        StopHeatDistortion();
        FitToScreen();
    }

    private bool SetUpCameras()
    {
        Node.Layer = Layers.Number(LAYER_NAME);
        m_cMainCamera = Camera.Main;
        if (m_cMainCamera is null)
            return Fail("get main camera failed");

        // The main camera must not see the grid, or it would draw the grid into the very texture
        // that the grid shows.
        m_cMainCamera.Layers &= ~Layers.Mask(LAYER_NAME);
        m_cLocalCamera = Node.Get<Camera>();
        if (m_cLocalCamera is null)
        {
            m_cLocalCamera = Node.Add<Camera>();
            m_cLocalCamera.Orthographic = true;
        }

        // At least one above the main camera even if the field is zero or negative, since the
        // texture must be filled before the grid shows it.
        m_cLocalCamera.Depth = m_cMainCamera.Depth + Math.Max(m_cameraDepthAdditive, 1);
        m_cLocalCamera.ClearColor = false;
        m_cLocalCamera.Layers = Layers.Mask(LAYER_NAME);
        // It stays off until TakeOverPicture needs it.
        m_cLocalCamera.Enabled = false;
        // A camera that was already on the node is only checked, not changed. HalfHeight in pixels
        // fits the grid only without perspective.
        return m_cLocalCamera.Orthographic || Fail("the local camera must be orthogonal");
    }

    private bool SetUpMaterial()
    {
        if (ResourceShaderManager.Instance.Find(SHADER_PATH_NAME, bIncludeBuitin: true) is not { } shader)
            return Fail("the associated shader is missing");

        m_cMeshRenderer = Node.Get<MeshDrawable>() ?? Node.Add<MeshDrawable>();
        // A material that already bears the expected name is kept with its settings; any other is
        // replaced.
        if (m_cMeshRenderer.Shared.OrNull()?.Name != USED_NAME)
            m_cMeshRenderer.Shared = new Material(shader) { Name = USED_NAME };

        m_cMaterial = m_cMeshRenderer.Shared.OrNull();
        m_cMaterial?.SetKeyword("ASPECT_RATIO_CORRECT", m_useAspectRatioCorrect);
        return m_cMaterial is not null || Fail("can not create the needed material");
    }

    private bool FitToScreen()
    {
        // A window without size counts as one pixel, so neither the texture nor the grid shrinks
        // to nothing.
        var screen = Vector2.Max(App.ScreenSize, Vector2.One);
        var longest = MathF.Max(screen.X, screen.Y);
        // With the limit on, 1920 by 1080 becomes 512 by 288. Only the texture shrinks; the grid
        // keeps the size of the screen.
        var size = m_limitRenderTextureSize && longest > LongestLimitedSide ? screen * LongestLimitedSide / longest : screen;
        (m_nRtWidth, m_nRtHeight) = (Math.Max((int)size.X, 1), Math.Max((int)size.Y, 1));
        if (!m_useTemporaryRenderTexture)
        {
            m_cRenderTexture?.Destroy();
            m_cRenderTexture = new RenderTarget(m_nRtWidth, m_nRtHeight, m_nRtDepthBuffer);
            if (!m_cRenderTexture.Make())
                return Fail("can not create the needed render texture");
        }

        // One unit is one pixel.
        m_cLocalCamera!.HalfHeight = screen.Y / 2;
        BuildGrid(screen);
        return true;
    }

    private void BuildGrid(Vector2 screen)
    {
        // Fewer than two would make the divisor columns - 1 zero or negative. The corrected number
        // is written back to the field.
        var columns = m_meshVertexPerWidth = Math.Max(m_meshVertexPerWidth, 2);
        var rows = m_meshVertexPerHeight = Math.Max(m_meshVertexPerHeight, 2);
        var vertices = new Vertex[columns * rows];
        var indices = new List<ushort>();
        for (var at = 0; at < vertices.Length; at++)
        {
            var (row, column) = Math.DivRem(at, columns);
            var share = new Vector2(column / (columns - 1f), row / (rows - 1f));
            // The grid is centred on the node: on a screen 1920 wide with 21 columns, x runs from
            // -960 to 960 in steps of 96.
            vertices[at] = new Vertex { Position = new((share - new Vector2(0.5f)) * screen, m_fMeshVertexZ), Uv = share };
            // The last column and the top row begin no cell. The 21 by 11 points give 20 by 10
            // cells of two triangles, so 1200 indices.
            if (column == columns - 1 || row == rows - 1)
                continue;

            var (here, right, above) = ((ushort)at, (ushort)(at + 1), (ushort)(at + columns));
            indices.AddRange(here, above, right, right, above, (ushort)(above + 1));
        }

        m_cMeshRenderer!.Mesh?.Destroy();
        m_cMeshRenderer.Mesh = new Mesh();
        m_cMeshRenderer.Mesh.Set(vertices, [.. indices]);
    }

    /// <summary>
    /// Returns false so that a step can log and give up in one expression.
    /// </summary>
    private static bool Fail(string reason)
    {
        Repo.LogError($"Heat distortion cheap system will not work, because {reason}!");
        return false;
    }
}
