/*
 * Keeps one shared pool each for buffs, statuses and effects, so that spent objects can be used
 * again. AttributePool passes Startup, Shutdown and Update on to all three, while code such as
 * Buff.Create and Buff.Delete goes to the single pool directly.
 */
namespace Meridel;

/// <summary>Spare buffs, statuses and effects.</summary>
public sealed class AttributePool
{
    public static AttributePool Instance { get; } = new();

    public void Startup()
    {
        BuffPool.Instance.Startup();
        StatusPool.Instance.Startup();
        EffectPool.Instance.Startup();
    }

    public void Shutdown()
    {
        BuffPool.Instance.Shutdown();
        StatusPool.Instance.Shutdown();
        EffectPool.Instance.Shutdown();
    }

    public void Update()
    {
        BuffPool.Instance.Update();
        StatusPool.Instance.Update();
        EffectPool.Instance.Update();
    }
}

/// <summary>What the three pools share. They keep all that comes back.</summary>
public abstract class AttributeSpares<T> where T : NewObject, new()
{
    private protected readonly NewObjectPool<T> _pool = new(int.MaxValue);

    public void Startup() => _pool.Startup();

    public void Shutdown() => _pool.Shutdown();

    /// <summary>
    /// Does no work, so AttributePool.Update changes nothing in the three pools.
    /// </summary>
    public void Update() { }
}

public sealed class BuffPool : AttributeSpares<Buff>
{
    public static BuffPool Instance { get; } = new();

    public Buff GetBuff() => _pool.GetObject();

    /// <summary>
    /// The caller must drop its own references, because a later GetBuff may hand the same object to
    /// another unit.
    /// </summary>
    public void ReturnBuff(Buff? buff) => _pool.ReturnObject(buff);
}

public sealed class StatusPool : AttributeSpares<AbnormalStatus>
{
    public static StatusPool Instance { get; } = new();

    public AbnormalStatus GetStatus() => _pool.GetObject();

    public void ReturnStatus(AbnormalStatus? status) => _pool.ReturnObject(status);
}

public sealed class EffectPool : AttributeSpares<Effect>
{
    public static EffectPool Instance { get; } = new();

    public Effect GetEffect() => _pool.GetObject();

    public void ReturnEffect(Effect? effect) => _pool.ReturnObject(effect);
}
