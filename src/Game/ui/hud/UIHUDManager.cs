namespace Meridel;

/// <summary>Gives units their bars, numbers and icons. There are no units yet.</summary>
public sealed class UIHUDManager
{
    public static UIHUDManager Instance { get; } = new();

    public void Startup() { }

    public void Shutdown() => Release();

    public void Release() { }
}
