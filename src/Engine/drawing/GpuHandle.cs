using System.Collections.Concurrent;

namespace Engine;

/// <summary>Something on the graphics card that ends with its owner, collected or freed by hand.</summary>
internal sealed class GpuHandle(IGpu gpu, int value)
{
    private static readonly ConcurrentQueue<GpuHandle> Dead = new();

    private int _value = value;

    /// <summary>The card of the running world.</summary>
    public static IGpu Gpu => World.Current!.Options.Front.Gpu;

    /// <summary>0 when it was made on another card than the present one.</summary>
    public int On(IGpu card) => ReferenceEquals(card, gpu) ? _value : 0;

    public void Free()
    {
        if (_value == 0)
            return;

        gpu.Free(_value);
        _value = 0;
        GC.SuppressFinalize(this);
    }

    /// <summary>The card belongs to the main thread, so the collector's finds wait for the next frame.</summary>
    public static void FreeCollected(IGpu card)
    {
        while (Dead.TryDequeue(out var handle))
            if (handle.On(card) != 0)
                handle.Free();
    }

    ~GpuHandle()
    {
        if (_value != 0)
            Dead.Enqueue(this);
    }
}
