namespace Meridel;

/// <summary>What scripts ask <see cref="ObjectCreator"/> for.</summary>
public class CreateObjectParam
{
    /// <summary>Below the pool's folder.</summary>
    public string PrefabName = "";
    public ResCallBackHandle? Callback;
    /// <summary>Zero leaves the instance where the template puts it.</summary>
    public Vector3 Position;
    /// <summary>Identity leaves it as the template turns it.</summary>
    public Quaternion Rotation = Quaternion.Identity;
    /// <summary>Selects the pool.</summary>
    public int assetType = -1;
}

public sealed class CreateAssetObjectParam : CreateObjectParam
{
    /// <summary>The bundle that holds the asset; empty: the one that its path tells.</summary>
    public string packPath = "";
}
