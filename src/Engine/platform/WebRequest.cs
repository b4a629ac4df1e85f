namespace Engine;

/// <summary>A request to an http, https or file address. It goes on without frames.</summary>
public sealed class WebRequest : IWaitable, IDisposable
{
    public static WebRequest Get(string address, long maxBytes = 1 << 20, string? toFile = null) => throw null!;
    public static WebRequest PostForm(string address, params (string, string)[] fields) => throw null!;
    public float Progress => throw null!;
    public string? Error => throw null!;
    public string Text => throw null!;
    public byte[] Bytes => throw null!;
    public bool IsDone => throw null!;
    public bool WaitHere(float seconds = 30) => throw null!;
    public void Dispose() => throw null!;
}
