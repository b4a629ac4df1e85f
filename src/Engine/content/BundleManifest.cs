namespace Engine;

public sealed class BundleManifest : DataAsset
{
    public string[] DependenciesOf(string bundle) => throw null!;
    public UInt128? HashOf(string bundle) => throw null!;
}
