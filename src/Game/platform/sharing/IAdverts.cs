namespace Meridel;

/// <summary>Pays the game for the videos that players watch.</summary>
internal interface IAdverts
{
    void Start(string gameId, IAdvertListener listener);
    void Stop(IAdvertListener listener);
    bool IsReady(string placement);
    void Show(string placement);
}

internal interface IAdvertListener
{
    void VideoReady(string placement);
    void VideoStarted(string placement);
    void VideoEnded(string placement, AdvertResult result);
    void Failed(string message);
}

/// <summary>Scripts know the results by number.</summary>
internal enum AdvertResult { Failed = 0, Skipped = 1, Finished = 2 }

/// <summary>Never has a video.</summary>
internal sealed class NoAdverts : IAdverts
{
    public void Start(string gameId, IAdvertListener listener) { }
    public void Stop(IAdvertListener listener) { }
    public bool IsReady(string placement) => false;
    public void Show(string placement) { }
}
