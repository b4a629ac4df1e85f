using System.Diagnostics;

namespace Meridel;

/// <summary>Measures how fast the graphics card fills a small picture.</summary>
public sealed class GpuPerfDetection
{
    private const int Quads = 300;
    private const int m_nPerfWidth = 256, m_nPerfHeight = 128; // pixels
    private const double ShortestTime = 0.0001; // seconds

    private static readonly int Tint = Shader.Id("_Color");

    private readonly Material? m_cFillrateMat;

    public GpuPerfDetection()
    {
        if (ResourceShaderManager.Instance.Find("Hidden/Meridel/GpuPerfDetect", bIncludeBuitin: true) is { } shader)
            m_cFillrateMat = new Material(shader);
        else
            Repo.LogError("Unable to load GPU performance detection shader!");
    }

    public int PerfPixelWidth => m_nPerfWidth;
    public int PerfPixelHeight => m_nPerfHeight;
    public int TotalUsedPixels => PerfPixelWidth * PerfPixelHeight;

    /// <summary>Quads a second; -1 when it cannot be measured.</summary>
    public float GPUFillrateDetect()
    {
        if (m_cFillrateMat is null || RenderTarget.Borrow(PerfPixelWidth, PerfPixelHeight, depthBits: 0) is not { } target)
            return -1;

        Draw.Target = target;
        Draw.Quad(m_cFillrateMat); // the first one compiles the shader
        target.Get(0, 0);

        var watch = Stopwatch.StartNew();
        for (var i = 0; i < Quads; i++)
        {
            Draw.Clear(Color.Black);
            m_cFillrateMat.Set(Tint, new Color((float)i / Quads, 1, 1));
            Draw.Quad(m_cFillrateMat);
        }

        target.Get(0, 0); // the card works behind our back: its answer comes when all is done
        watch.Stop();
        Draw.Target = null;
        target.GiveBack();
        return Score(watch.Elapsed.TotalSeconds);
    }

    internal static float Score(double seconds) => (float)(Quads / Math.Max(seconds, ShortestTime));
}
