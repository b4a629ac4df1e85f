namespace Meridel;

/// <summary>The plain pools. Each keeps as many as a busy battle needs at once.</summary>
public sealed class NewObjectPoolManager
{
    public readonly NewObjectPool<HandleParam> HandleParamPool = new(100);

    public static NewObjectPoolManager Instance { get; } = new();

    public void Startup() => HandleParamPool.Startup();

    public void Shutdown() => HandleParamPool.Shutdown();
}
