namespace Meridel;

/// <summary>Tells scripts when a broadcast begins and ends. There is one for the whole run, which makes itself.</summary>
public sealed class BroadcastEvent : Component
{
    private static BroadcastEvent? _instance;

    // Scripts put their own in their place.
    public Action OnBroadcastStarted = () => { };
    public Action OnBroadcastFinished = () => { };

    public static BroadcastEvent Instance
    {
        get
        {
            if (_instance.Exists())
                return _instance;

            var node = new Node("LiveBroadcast");
            node.KeepAcrossScenes();
            return _instance = node.Add<BroadcastEvent>();
        }
    }

    /// <summary>Called by the native side.</summary>
    public void OperateCallback(string message)
    {
        if (message == "Started")
            OnBroadcastStarted();
        else if (message == "Stopped")
            OnBroadcastFinished();
    }

    protected override void OnStarted()
    {
        if (Instance == this)
            return;

        Node.Destroy();
        Repo.LogError("There is only one LiveBroadcast game object allowed!");
    }
}
