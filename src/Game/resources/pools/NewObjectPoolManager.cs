/*
 * Holds one pool for each kind of recycled object and starts or empties them together. Every pool
 * is made through New, which also adds its Startup and Shutdown to two shared delegates, so a pool
 * added here needs no further registration. Shutdown only drops the spares; the pools themselves
 * remain usable.
 */
namespace Meridel;

/// <summary>The plain pools. Each keeps as many as a busy battle needs at once.</summary>
public sealed class NewObjectPoolManager
{
    // Of all pools, in their order.
    private static Action? _startup, _shutdown;

    /// <summary>
    /// The number limits waiting spares, not objects in use: with 10 waiting, an eleventh return is
    /// dropped, while GetObject makes new ones without limit.
    /// </summary>
    public readonly NewObjectPool<SAirBulletInit> SAirBulletInitPool = New<SAirBulletInit>(10);
    public readonly NewObjectPool<SParticleInfo> SParticleInfoPool = New<SParticleInfo>(10);
    public readonly NewObjectPool<ParticlePlayer> ParticlePlayerPool = New<ParticlePlayer>(1000);
    public readonly NewObjectPool<HandleParam> HandleParamPool = New<HandleParam>(100);
    public readonly NewObjectPool<SyncDataItem> SyncDataItemPool = New<SyncDataItem>(500);
    public readonly NewObjectPool<SyncBuffItem> SyncBuffItemPool = New<SyncBuffItem>(200);
    public readonly NewObjectPool<QuadTreeItem<Agent>> QuadTreeItemPool = New<QuadTreeItem<Agent>>(200);
    public readonly NewObjectPool<Room> RoomPool = New<Room>(1);
    public readonly NewObjectPool<RoomUnit> RoomUnitPool = New<RoomUnit>(60);

    private NewObjectPoolManager() => ClassPool<QuadTreeNode<Agent>>.Capacity = 200;

    public static NewObjectPoolManager Instance { get; } = new();

    /// <summary>
    /// Never null here: the field initializers of the instance have already run New.
    /// </summary>
    public void Startup() => _startup!();

    public void Update() { }

    public void Shutdown()
    {
        _shutdown!();
        // These nodes have a static pool that New does not know, so it is emptied separately.
        ClassPool<QuadTreeNode<Agent>>.Clear();
    }

    private static NewObjectPool<T> New<T>(int capability) where T : NewObject, new()
    {
        var pool = new NewObjectPool<T>(capability);
        _startup += pool.Startup;
        _shutdown += pool.Shutdown;
        return pool;
    }
}
