namespace Engine;

/// <summary>A graphics card that draws nothing and remembers what it was asked to draw.</summary>
public sealed class RecordingGpu : IGpu
{
    private readonly HashSet<int> _live = [];
    private int _lastHandle;

    public string Name => "Headless";

    public string Version => "1.0";

    /// <summary>The newest list; its arrays hold until the next frame is drawn.</summary>
    public RenderList? Last { get; private set; }

    public int DrawCount { get; private set; }

    /// <summary>Off plays a card that cannot draw on textures.</summary>
    public bool MakesTargets { get; set; } = true;

    /// <summary>Handles that are made and not yet freed.</summary>
    public int LiveCount => _live.Count;

    public bool IsLive(int handle) => _live.Contains(handle);

    public int MakeTexture(int width, int height, ReadOnlySpan<byte> rgba, bool mips) => Make();

    public void UpdateTexture(int texture, Rect area, ReadOnlySpan<byte> rgba) { }

    public int MakeTarget(int width, int height, bool depth) => MakesTargets ? Make() : 0;

    public int MakeMesh(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices) => Make();

    public int MakeProgram(string source, out string? error)
    {
        error = null;
        return Make();
    }

    public void Free(int handle) => _live.Remove(handle);

    public void Draw(RenderList list)
    {
        Last = list;
        DrawCount++;
    }

    public void ReadPixels(int target, Rect area, Span<byte> rgba) => rgba.Clear();

    private int Make()
    {
        _live.Add(++_lastHandle);
        return _lastHandle;
    }
}
