namespace Meridel;

/// <summary>What releases mean to a bundle.</summary>
internal enum LifeMode
{
    /// <summary>It is closed when nobody refers to it any more.</summary>
    NormalLife,
    /// <summary>It stays until the next change of scene.</summary>
    LongLife,
    /// <summary>It stays for the whole run.</summary>
    PersistentLife,
}

/// <summary>A bundle in memory, or on its way there.</summary>
internal sealed class LoadedAssetBundle(string name)
{
    public string Name => name;

    /// <summary>None while the file is read, and after the end.</summary>
    public Bundle? AssetBundle;
    public LifeMode CurrentLifeMode;

    /// <summary>References. Releases by name may bring them below zero.</summary>
    public int Count;

    /// <summary>Loads under way that need it; each of them is one of the references.</summary>
    public int Loads;

    /// <summary>Game time since which nobody refers to it.</summary>
    public float? IdleSince;

    /// <summary>The reading of the file.</summary>
    public IWaitable? Reading;

    public bool IsOpen => AssetBundle is not null;
}
