/*
 * Times one drawing test and keeps the suggested quality level with its two scores in static
 * fields. GetSuggestedQuality does the work on its first call, and both score properties go
 * through it so that their fields are filled before they are read. QualityFor holds the score
 * against the table in GetFillrateBenchMark, and IsStrongDevice can lift a Low result to High.
 */
namespace Meridel;

// What the graphics card can bear. It is asked once in a process.
public static partial class GraphicsDetailsUtil
{
    /// <summary>
    /// Invalid means that no test has run yet. QualityFor cannot return it, so one run is enough.
    /// </summary>
    private static EQuality m_eSuggestedQuality = EQuality.Invalid;
    private static float m_fGPUPerfScore, m_fGPUPerfScoreRaw;

    /// <summary>Quads a second.</summary>
    public static float GPUFillrateScore
    {
        get
        {
            GetSuggestedQuality();
            return m_fGPUPerfScore;
        }
    }

    /// <summary>Pixels a second.</summary>
    public static float GPUFillrateScoreRaw
    {
        get
        {
            GetSuggestedQuality();
            return m_fGPUPerfScoreRaw;
        }
    }

    public static EQuality GetSuggestedQuality()
    {
        if (m_eSuggestedQuality != EQuality.Invalid)
            return m_eSuggestedQuality;

        var detection = new GpuPerfDetection();
        m_fGPUPerfScore = detection.GPUFillrateDetect();
        // A failed test gives -1. The raw score is then -32768 and QualityFor answers Low, which
        // is kept like a measured level.
        m_fGPUPerfScoreRaw = m_fGPUPerfScore * detection.TotalUsedPixels;
        m_eSuggestedQuality = QualityFor(m_fGPUPerfScore, bMultiThreadRender: false);
        if (m_eSuggestedQuality == EQuality.Low && IsStrongDevice(App.Platform, Device.GpuMemoryMb, Device.Model))
            m_eSuggestedQuality = EQuality.High;

        if (Repo.IsLog)
        {
            Repo.LogFormat("Detect fillrate score ok, raw:{0:0.00} Mp/s; compared:{1:0.00} Quad/s",
                m_fGPUPerfScoreRaw / 1_000_000, m_fGPUPerfScore);
        }

        return m_eSuggestedQuality;
    }

    /// <summary>The least score for a level. Where another thread draws, the clock sees only a part of the work.</summary>
    public static float GetFillrateBenchMark(EQuality eQuality, bool bMultiThreadRender)
    {
        var score = eQuality switch
        {
            EQuality.Ultra => 10000,
            EQuality.VeryHigh => 8000,
            EQuality.High => 5000,
            _ => 3500,
        };
        return bMultiThreadRender ? score * 10 : score;
    }

    internal static EQuality QualityFor(float score, bool bMultiThreadRender)
    {
        // The first bar that is met from the top wins: 6000 misses 10000 and 8000 but reaches
        // 5000, which gives High. Below 3500 only Low is left.
        for (var quality = EQuality.Ultra; quality > EQuality.Low; quality--)
        {
            if (score >= GetFillrateBenchMark(quality, bMultiThreadRender))
                return quality;
        }

        return EQuality.Low;
    }

    /// <summary>Phones that are known to be better than their score.</summary>
    internal static bool IsStrongDevice(Platform platform, int gpuMemoryMb, string model) => platform switch
    {
        Platform.Android => gpuMemoryMb > 511,
        Platform.Ios => model.Split(',') is [var name, _, ..] && (IsNewer(name, "iPhone", 4) || IsNewer(name, "iPad", 1)),
        _ => false,
    };

    /// <summary>
    /// The rest of the name must be a number above the generation: iPhone5 passes for 4, iPhone4
    /// does not.
    /// </summary>
    private static bool IsNewer(string name, string family, int generation) =>
        name.StartsWith(family, StringComparison.Ordinal) && int.TryParse(name.AsSpan(family.Length), out var number)
            && number > generation;
}
