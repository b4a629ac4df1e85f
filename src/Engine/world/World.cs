namespace Engine;

using System.Reflection;

public record WorldOptions(IFront Front, Assembly[] ComponentAssemblies, string PackageFolder, string DataFolder, int Seed = 0);

/// <summary>The running engine, one at a time. Disposing it destroys all nodes and resets the engine's static state.</summary>
public sealed class World : IDisposable
{
    public World(WorldOptions options) => Options = options;
    internal static World? Current => throw null!;
    internal WorldOptions Options { get; }
    /// <summary>Runs one frame. False once quitting was asked; that frame still ran whole.</summary>
    public bool Frame(float realSeconds) => throw null!;
    public void Dispose() => throw null!;
}
