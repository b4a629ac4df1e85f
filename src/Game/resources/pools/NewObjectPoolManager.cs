namespace Meridel;

/// <summary>The plain pools. Each keeps as many as a busy battle needs at once.</summary>
public sealed class NewObjectPoolManager
{
    public readonly NewObjectPool<SAirBulletInit> SAirBulletInitPool = new(10);
    public readonly NewObjectPool<SParticleInfo> SParticleInfoPool = new(10);
    public readonly NewObjectPool<ParticlePlayer> ParticlePlayerPool = new(1000);
    public readonly NewObjectPool<HandleParam> HandleParamPool = new(100);
    public readonly NewObjectPool<SyncDataItem> SyncDataItemPool = new(500);
    public readonly NewObjectPool<SyncBuffItem> SyncBuffItemPool = new(200);
    public readonly NewObjectPool<QuadTreeItem<Agent>> QuadTreeItemPool = new(200);
    public readonly NewObjectPool<Room> RoomPool = new(1);
    public readonly NewObjectPool<RoomUnit> RoomUnitPool = new(60);

    private NewObjectPoolManager() => ClassPool<QuadTreeNode<Agent>>.Capacity = 200;

    public static NewObjectPoolManager Instance { get; } = new();

    public void Startup()
    {
        SAirBulletInitPool.Startup();
        SParticleInfoPool.Startup();
        ParticlePlayerPool.Startup();
        HandleParamPool.Startup();
        SyncDataItemPool.Startup();
        SyncBuffItemPool.Startup();
        QuadTreeItemPool.Startup();
        RoomPool.Startup();
        RoomUnitPool.Startup();
    }

    public void Update() { }

    public void Shutdown()
    {
        SAirBulletInitPool.Shutdown();
        SParticleInfoPool.Shutdown();
        ParticlePlayerPool.Shutdown();
        HandleParamPool.Shutdown();
        SyncDataItemPool.Shutdown();
        SyncBuffItemPool.Shutdown();
        QuadTreeItemPool.Shutdown();
        RoomPool.Shutdown();
        RoomUnitPool.Shutdown();
        ClassPool<QuadTreeNode<Agent>>.Clear();
    }
}
