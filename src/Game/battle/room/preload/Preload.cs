using System.Collections;

namespace Meridel;

internal enum PreloadKind { Template, Sound, Icon }

/// <summary>One thing that a pool loads ahead of its use.</summary>
internal readonly record struct Preload(PreloadKind Kind, NewSpawnPool? Pool, string? Name)
{
    private const float LongestWait = 10; // seconds

    // A picture that outlives scenes is in the cache without being in the pool.
    private bool IsThere => Pool is null || Kind switch
    {
        PreloadKind.Template => Pool.IsPreLoadComplete(Name),
        PreloadKind.Icon => Pool.IsLoadObjectComplete(Name) || UISprite.IsCached(Name!),
        _ => Pool.IsLoadObjectComplete(Name),
    };

    public static Preload Template(NewSpawnPool? pool, string? name) => new(PreloadKind.Template, pool, name);

    /// <summary>Icons are started by the sprite cache.</summary>
    public void Start(bool loadAsync = true)
    {
        if (Kind == PreloadKind.Template)
            Pool?.BuildPreLoadObj(Name, loadAsync, unloadWhenFinish: true, null);
        else if (Kind == PreloadKind.Sound)
            Pool?.LoadObject<Sound>(Name, null, null, null);
    }

    /// <summary>What cannot be loaded holds nobody up for long.</summary>
    public IEnumerator Await()
    {
        var deadline = Clock.RealNow + LongestWait;
        while (!IsThere)
        {
            var hasFailed = Pool!.HasPreLoadFailed(Name);
            if (hasFailed || Clock.RealNow > deadline)
            {
                var reason = hasFailed ? "its load failed" : $"not there after {LongestWait} s";
                Repo.LogWarning($"Going on without {Name}: {reason}");
                yield break;
            }

            yield return null;
        }
    }
}
