namespace Engine;

/// <summary>What project.json sets for the whole program.</summary>
internal sealed class Project : DataAsset
{
    /// <summary>Names by number; "" for a free one.</summary>
    public string[] Layers = [];
    public QualityLevel[] Quality = [];
    /// <summary>Built-in scenes; the first one starts.</summary>
    public string[] Scenes = [];
    /// <summary>Asked in this order for glyphs that a label's own font lacks.</summary>
    public Font[] Fonts = [];

    /// <summary>Empty without a start.bundle.</summary>
    public static Project Current { get; set; } = new();

    public sealed class QualityLevel
    {
        public string Name = "";
        /// <summary>Samples per pixel: the window has four, or one for any lower number.</summary>
        public int AntiAliasing;
        /// <summary>The most that live at once.</summary>
        public int Particles = int.MaxValue;
    }
}
