namespace Meridel;

/// <summary>Which country the player is in, and which countries have a flag picture.</summary>
public sealed class ResourceCountryIsoCodeManager
{
    public static ResourceCountryIsoCodeManager Instance { get; } = new();

    public string CurrentCountryCode => throw null!;

    public void StartUp() => throw null!;
    public void ShutDown() => throw null!;
}
