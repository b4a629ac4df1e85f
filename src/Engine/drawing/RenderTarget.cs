namespace Engine;

/// <summary>A texture that cameras and <see cref="Draw"/> paint on.</summary>
public sealed class RenderTarget : Texture
{
    // Who borrows does so in every frame, mostly with the same size.
    private const int IdleFrames = 60;
    private static readonly List<RenderTarget> Idle = [];
    private static bool _isRefusalTold; // whoever borrows asks again in the next frame

    private readonly int _depthBits;
    private GpuHandle? _target;
    private int _idleSince;

    public RenderTarget(int width, int height, int depthBits) : base(width, height, null, null) => _depthBits = depthBits;

    public bool IsMade => _target?.On(GpuHandle.Gpu) is not (null or 0);

    internal override int Handle => Make() ? _target!.On(GpuHandle.Gpu) : 0;

    /// <summary>False when the graphics card refuses.</summary>
    public bool Make()
    {
        if (IsMade)
            return true;

        if (IsDestroyed)
            return false;

        var gpu = GpuHandle.Gpu;
        _target = new(gpu, gpu.MakeTarget(Width, Height, _depthBits > 0));
        if (!IsMade && !_isRefusalTold)
        {
            _isRefusalTold = true;
            EngineLog.Write(
                LogKind.Error, $"The graphics card does not draw on textures of {Width} x {Height}, what needs them is left out");
        }

        return IsMade;
    }

    /// <summary>Gives the memory back; the next use makes it again, empty.</summary>
    public void Free()
    {
        _target?.Free();
        _target = null;
    }

    /// <summary>A target for a short while. Its content is undefined. Null when the graphics card refuses.</summary>
    public static RenderTarget? Borrow(int width, int height, int depthBits)
    {
        for (var i = Idle.Count - 1; i >= 0; i--)
        {
            var idle = Idle[i];
            if (idle.Width != width || idle.Height != height || idle._depthBits != depthBits)
                continue;

            Idle.RemoveAt(i);
            return idle.Make() ? idle : null;
        }

        var target = new RenderTarget(width, height, depthBits) { Name = "Borrowed" };
        return target.Make() ? target : null;
    }

    public void GiveBack()
    {
        if (IsDestroyed || Idle.Contains(this))
            return;

        _idleSince = Clock.FrameCount;
        Idle.Add(this);
    }

    /// <summary>Frees borrowed targets that nobody has wanted for two seconds.</summary>
    internal static void FreeIdle()
    {
        for (var i = Idle.Count - 1; i >= 0; i--)
        {
            if (Clock.FrameCount - Idle[i]._idleSince <= IdleFrames)
                continue;

            Idle[i].Free();
            Idle.RemoveAt(i);
        }
    }

    internal static void Reset()
    {
        foreach (var idle in Idle)
            idle.Free();
        Idle.Clear();
        _isRefusalTold = false;
    }

    internal override byte[] ReadPixels()
    {
        var pixels = new byte[Width * Height * 4];
        if (IsMade)
            GpuHandle.Gpu.ReadPixels(Handle, new(0, 0, Width, Height), pixels);
        return pixels;
    }

    internal override void Released()
    {
        Free();
        base.Released();
    }
}
