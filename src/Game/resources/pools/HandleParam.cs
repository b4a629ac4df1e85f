namespace Meridel;

/// <summary>Hands an instance or an asset over; nothing when it could not be had.</summary>
/// <param name="paramObjs">What the caller gave with the request.</param>
/// <param name="_In_LgObject">The logic of a unit or projectile.</param>
public delegate void ResCallBackHandle(EngineObject? prefabObj, object? paramObjs, LGObject? _In_LgObject);

/// <summary>Travels with the load of an asset. Whoever gets it back returns it to its pool.</summary>
public sealed class HandleParam : NewObject
{
    public string AssetName = "";
    public object? ParamObj;
    public ResCallBackHandle? CallBackH;
    public Vector3 position;
    public Quaternion rotation = Quaternion.Identity;

    /// <summary>Tells whether the pool has been emptied since it asked.</summary>
    internal int PoolLife;

    /// <summary>A file that a spawn pool misses costs one line: the pool's for a template, else the loader's.</summary>
    internal bool IsFromPool, IsForTemplate;

    public static HandleParam Create() => NewObjectPoolManager.Instance.HandleParamPool.GetObject();

    public static void Delete(HandleParam? param) => NewObjectPoolManager.Instance.HandleParamPool.ReturnObject(param);

    public override void Init() => Clear();

    public override void Clear()
    {
        AssetName = "";
        ParamObj = null;
        CallBackH = null;
        IsFromPool = IsForTemplate = false;
        position = Vector3.Zero;
        rotation = Quaternion.Identity;
    }
}
