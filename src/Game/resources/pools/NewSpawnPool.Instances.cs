namespace Meridel;

// Instances: made from a template, handed out, taken back.
public sealed partial class NewSpawnPool
{
    // Where released units wait that stay active.
    private static readonly Vector3 Aside = new(0, 0, -1000);

    /// <summary>Seconds of game time after which a spare instance is destroyed.</summary>
    public float LifeTime = 20;

    /// <summary>What a spare that was built ahead lives longer.</summary>
    public float PreloadInstanceLifeTime = 1000;

    /// <summary>Spare instances kept of each template.</summary>
    public int Capacity = 10;

    /// <summary>Off: released instances stay active, far away.</summary>
    public bool DisableGameObjectWhenRelease = true;

    private readonly Dictionary<int, Instance> _Objects = new(256); // those handed out, by the node's id
    private int _life; // how often the pool has been emptied

    public int ActiveCount => _Objects.Count;

    public int PoolCount
    {
        get
        {
            var count = 0;
            foreach (var template in _PrefabsDict.Values)
                count += template.FreeStack.Count;

            return count;
        }
    }

    /// <summary>Between two scenes: what is released now is destroyed.</summary>
    public bool Destroyed { get; private set; }

    internal bool HasHandedOut(Node instance) => _Objects.ContainsKey(instance.Id);

    public void Release(Node? instance, bool asPreloadObject = false)
    {
        if (instance is null)
            return;

        var known = TakeOut(instance);
        if (!instance.Exists())
            return;

        if (known?.Logic is not null)
            ParticleManager.OwnerLeaves(instance);

        if (known is null || Destroyed)
        {
            if (IsUsePool && !Destroyed)
                Repo.LogError("Pool Release object failed: " + instance.Name);

            instance.Destroy();
            return;
        }

        if (known.Template.FreeStack.Count >= Capacity)
        {
            instance.Destroy();
            return;
        }

        instance.SetParent(null, keepWorld: false);
        known.IdleSince = Clock.Now + (asPreloadObject ? PreloadInstanceLifeTime : 0);
        known.Template.FreeStack.Add(known);
        if (DisableGameObjectWhenRelease)
            instance.Active = false;
        else
            instance.Position = Aside;
    }

    /// <summary>The instance belongs to the caller from now on; only a pool that does not recycle destroys it.</summary>
    public void ClearObj(Node? instance, bool asPreloadObject = false)
    {
        if (instance is null)
            return;

        var known = TakeOut(instance);
        if (!IsUsePool || Destroyed)
            instance.Destroy();
        else if (known is not null)
            instance.SetParent(null, keepWorld: true);
    }

    /// <summary>Destroys spares that have waited too long.</summary>
    public void CheckInvalid()
    {
        DestroySpares(LifeTime);

        // Others may have destroyed an instance without a release.
        foreach (var (id, instance) in _Objects)
        {
            if (!instance.Node.Exists())
                _Objects.Remove(id);
        }

        DropUnused();
    }

    public void ClearAllDeactiveObjectsInPool()
    {
        DestroySpares(float.NegativeInfinity);
        DropUnused();
    }

    /// <summary>Destroys all instances and forgets the templates. Requests are served further on.</summary>
    public void Destroy()
    {
        _life++;
        DestroySpares(float.NegativeInfinity);
        foreach (var instance in _Objects.Values)
            instance.Node.Destroy();

        _Objects.Clear();
        _PrefabsDict.Clear();
        _failedPreLoads.Clear();
        _reportedTemplates.Clear();
        _ObjectDict.Clear();
        Destroyed = true;
    }

    public void Init() => Destroyed = false;

    private void Build(Template template, ResCallBackHandle done, object? param, Vector3 position, Quaternion rotation)
    {
        if (!template.Prefab.Exists())
        {
            Repo.LogError("Build local object failed, original object is null.");
            done(null, param, null);
            return;
        }

        template.LastUse = Clock.Now;
        var instance = TakeSpare(template) ?? Clone(template);
        var node = instance.Node;
        if (position != Vector3.Zero)
            node.Position = position;

        if (rotation != Quaternion.Identity)
            node.Rotation = rotation;

        if (IsUsePool)
        {
            _Objects.Add(node.Id, instance);
            node.Active = szPoolName != PARTICLE_NAME; // effects are switched on by their player
        }

        done(node, param, instance.Logic);

        // The caller may have had no use for it any more.
        if (instance.Logic is { } logic && (!IsUsePool || _Objects.ContainsKey(node.Id)))
            LGObjectManager.AddObject(logic);
    }

    private Instance? TakeSpare(Template template)
    {
        while (template.FreeStack is [var spare, ..])
        {
            template.FreeStack.RemoveAt(0);
            if (spare.Node.Exists())
            {
                spare.Node.LocalPosition = template.Prefab.LocalPosition;
                spare.Node.LocalRotation = template.Prefab.LocalRotation;
                spare.Node.LocalScale = template.Prefab.LocalScale;
                return spare;
            }

            Repo.LogErrorFormat("Build local object failed, object in stack is null. ({0})", template.Name);
        }

        return null;
    }

    private Instance Clone(Template template)
    {
        var node = template.Prefab.Clone();
        return new Instance(template, node, LogicOf(node));
    }

    /// <summary>Units and projectiles take part in the steps of the battle while they are handed out.</summary>
    private LGObject? LogicOf(Node node) => szPoolName switch
    {
        BULLET_NAME => node.Get<LGC_Bullet>(),
        NPC_NAME or BUILD_NAME => node.Get<Agent>(),
        _ => null,
    };

    private Instance? TakeOut(Node node)
    {
        _Objects.Remove(node.Id, out var instance);
        LGObjectManager.RemoveObject(instance is null ? LogicOf(node) : instance.Logic);
        return instance;
    }

    private void DestroySpares(float olderThan)
    {
        foreach (var template in _PrefabsDict.Values)
        {
            for (var i = template.FreeStack.Count - 1; i >= 0; i--)
            {
                if (Clock.Now - template.FreeStack[i].IdleSince <= olderThan)
                    continue;

                template.FreeStack[i].Node.Destroy();
                template.FreeStack.RemoveAt(i);
            }
        }
    }

    private sealed class Template(string name, Node prefab)
    {
        public string Name => name;
        public Node Prefab => prefab;

        /// <summary>The longest unused first.</summary>
        public List<Instance> FreeStack { get; } = [];

        /// <summary>Game time at which something made of it was last seen; none before its first use.</summary>
        public float? LastUse;
    }

    private sealed class Instance(Template template, Node node, LGObject? logic)
    {
        public Template Template => template;
        public Node Node => node;
        public LGObject? Logic => logic;
        public float IdleSince;
    }
}
