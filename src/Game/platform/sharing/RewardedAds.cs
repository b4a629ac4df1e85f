namespace Meridel;

/// <summary>Plays a video that the player is rewarded for.</summary>
public sealed class RewardedAds : Component, IAdvertListener
{
    private const string myPlacementId = "rewardedVideo";

    private static RewardedAds? instance;

    /// <summary>The game's number at the advert service; empty: the one of the settings.</summary>
    public string gameId = "";

    private Action<int>? _handleShowResult;

    /// <summary>Without one in the scenes, a new one that has no video.</summary>
    public static RewardedAds Instance => instance ?? new();

    private static IAdverts Adverts => OutsideServices.Adverts;

    public void Initialize()
    {
        Repo.Log("RewardedAds Initialize");
        if (gameId.Length == 0)
            gameId = ServiceSettings.AdvertGameId;

        Adverts.Start(gameId, this);
    }

    /// <param name="handleShowResult">0 no video or a failure, 1 skipped, 2 watched to its end.</param>
    public void ShowRewardedVideo(Action<int>? handleShowResult)
    {
        Repo.Log("ShowRewardedVideo");
        _handleShowResult = handleShowResult;
        if (Adverts.IsReady(myPlacementId))
        {
            Adverts.Show(myPlacementId);
            return;
        }

        Repo.Log("Rewarded video is not ready at the moment! Please try again later!");
        Report(AdvertResult.Failed);
    }

    void IAdvertListener.VideoReady(string placement)
    {
        if (placement == myPlacementId)
            Repo.Log("ad loaded: " + placement);
    }

    void IAdvertListener.VideoStarted(string placement) => Repo.Log("ad started: " + placement);

    void IAdvertListener.VideoEnded(string placement, AdvertResult result)
    {
        if (result == AdvertResult.Failed)
            Repo.LogWarning("The ad did not finish due to an error.");

        Report(result);
    }

    void IAdvertListener.Failed(string message)
    {
        Repo.LogError(message);
        TipsType.ShowTipsOne("Ads Error: " + message);
    }

    protected override void OnCreated()
    {
        if (instance.Exists())
            return;

        instance = this;
        Initialize();
    }

    protected override void OnDestroyed() => Adverts.Stop(this);

    private void Report(AdvertResult result) => _handleShowResult?.Invoke((int)result);
}
