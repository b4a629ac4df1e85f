namespace Meridel;

/// <summary>The four fonts of the current language.</summary>
public sealed class ResourceFontManager
{
    public enum FontType { NO1, NO2, NO3, NO4, Default }

    public static ResourceFontManager Instance { get; } = new();

    public void StartUp() => throw null!;
    public void ShutDown() => throw null!;
    public Font? GetFontByType(FontType type) => throw null!;
}
