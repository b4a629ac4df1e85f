namespace Meridel;

/// <summary>
/// Keeps the music's source and recycles those of sounds that have no place in space: copies of the child "Empty", one
/// for each object that makes such sounds.
/// </summary>
public sealed class AudioSourceManager : Component, IFixedStep
{
    private const string emptyChildName = "Empty", bgMusicChildName = "BGMusic";

    /// <summary>Seconds between two searches for sources that have nothing left to play.</summary>
    public int interval = 5;

    private readonly Dictionary<int, SoundSource> usePoolDic = []; // by the id of the object that sounds
    private readonly Stack<SoundSource> _free = [];
    private float intervalT;

    public static AudioSourceManager? Instance { get; private set; }

    public Node? EmptyChild => Node.Find(emptyChildName);
    public Node? BgMusicChild => Node.Find(bgMusicChildName);

    protected override void OnCreated() => Instance = this;

    protected override void OnDestroyed()
    {
        if (Instance == this)
            Instance = null;
    }

    void IFixedStep.FixedStep()
    {
        intervalT += Clock.StepLength;
        if (intervalT < interval)
            return;

        intervalT = 0;
        ResetPool();
    }

    public SoundSource? GetBGMusicAudioSource()
    {
        if (BgMusicChild is { } child)
            return child.Get<SoundSource>();

        Repo.Warn("BgMusicChild is null");
        return null;
    }

    /// <summary>The object's source. What it played until now is cut off.</summary>
    public SoundSource? AddChild(int instanceID)
    {
        ResetPool(instanceID);
        if (GetObj(instanceID) is { } free)
        {
            free.Node.Name = instanceID.ToString();
            return free;
        }

        if (CreateChild(instanceID.ToString()) is not { } child)
            return null;

        return usePoolDic[instanceID] = child.Get<SoundSource>() ?? child.Add<SoundSource>();
    }

    /// <summary>A source that nobody uses becomes the object's, if there is one.</summary>
    public SoundSource? GetObj(int instanceID) => _free.TryPop(out var source) ? usePoolDic[instanceID] = source : null;

    public Node? CreateChild(string name)
    {
        if (EmptyChild is not { } template)
        {
            Repo.Warn("EmptyChild is null");
            return null;
        }

        var child = template.Clone(Node);
        child.Name = name;
        return child;
    }

    /// <summary>Takes the object's source back.</summary>
    public void ResetPool(int instanceID)
    {
        if (!usePoolDic.Remove(instanceID, out var source) || !source.Exists())
            return;

        source.Sound = null;
        source.Node.Name = "-1";
        _free.Push(source);
    }

    /// <summary>Takes all sources back that are silent.</summary>
    public void ResetPool()
    {
        foreach (var (id, source) in usePoolDic)
        {
            if (!source.IsPlaying)
                ResetPool(id);
        }
    }

    public void ReleasePool()
    {
        DestroyPool(usePoolDic);
        while (_free.TryPop(out var source))
            source.Node.Destroy();
    }

    /// <summary>Destroys the objects of these sources and forgets them.</summary>
    public void DestroyPool(Dictionary<int, SoundSource> map)
    {
        foreach (var source in map.Values)
            source.OrNull()?.Node.Destroy();

        map.Clear();
    }
}
