namespace Engine;

/// <summary>What is known of the machine.</summary>
public static class Device
{
    public static readonly string Id = "", Name = "", Model = "", Kind = "", Processor = "", Language = "", Region = "";
    public static string GpuName => throw null!;
    public static string GpuVersion => throw null!;
    public static readonly int MemoryMb, GpuMemoryMb, ShaderLevel;
    public static ScreenTurn Turn => throw null!;
}
