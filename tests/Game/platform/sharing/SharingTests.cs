/*
 * Checks sharing to Twitter and rewarded videos, with the class itself playing both services. A
 * post passes through LogIn and Compose, where _end decides which of three callbacks answers; a
 * video's result comes later through the listener that the adverts component registered. Dispose
 * puts the former services back, as they are held in static members.
 */
namespace Game.Tests;

public sealed class SharingTests : TestGame, ITwitter, IAdverts
{
    private readonly (ITwitter, IAdverts) _former = (OutsideServices.Twitter, OutsideServices.Adverts);
    private readonly Node _node = new("Sharing");
    private readonly List<string> _posts = [];
    private readonly List<bool> _sent = [];
    private readonly List<int> _watched = [];
    private Action<Action<string>, Action<string>, Action> _end = null!;
    private IAdvertListener _listener = null!;
    private bool _isReady;

    public override void Dispose()
    {
        _node.DestroyNow();
        (OutsideServices.Twitter, OutsideServices.Adverts) = _former;
        base.Dispose();
    }

    [Fact]
    public void A_post_is_text_link_and_picture()
    {
        OutsideServices.Twitter = this;
        var share = _node.Add<TwitterShare>();

        // The next post ends as _end says, so it must be set before startLogin: here sent, then
        // failed, then cancelled.
        _end = (sent, _, _) => sent("17");
        share.startLogin(_sent.Add, "https://game", null, "Come and play ");
        _end = (_, failed, _) => failed("too long");
        share.startLogin(_sent.Add, "https://game", null, "Play");
        _end = (_, _, cancelled) => cancelled();
        // A null callback is allowed, so this post must merely end without throwing.
        share.startLogin(null, "", null, "");

        Assert.Equal([true, false], _sent);
        // Text and link are joined as they are, so the space after "play" comes from the caller.
        // The picture was null, and the package's own icon takes its place.
        Assert.Equal($"Come and play https://game {App.PackageFolder}/Logo/share_icon_big.png", _posts[0]);
    }

    [Fact]
    public void Without_the_services_of_a_phone_nothing_is_shared_or_watched()
    {
        _node.Add<TwitterShare>().startLogin(_sent.Add, "https://game", "", "Play");
        // The first call goes through Instance before this test has added a component; both calls
        // must still report 0.
        RewardedAds.Instance.ShowRewardedVideo(_watched.Add);
        _node.Add<RewardedAds>().ShowRewardedVideo(_watched.Add);

        Assert.Equal([false], _sent);
        Assert.Equal([0, 0], _watched);
    }

    [Fact]
    public void A_video_reports_how_it_ended()
    {
        // The service must be in place before the component uses it, or _listener would stay null.
        OutsideServices.Adverts = this;
        var adverts = _node.Add<RewardedAds>();
        _isReady = true;
        adverts.ShowRewardedVideo(_watched.Add);
        // Showing a video reports nothing yet; the callback waits until the service tells how the
        // video ended, and Finished gives 2.
        Assert.Empty(_watched);

        _listener.VideoEnded("any", AdvertResult.Finished);

        Assert.Equal([2], _watched);
    }

    object? ITwitter.Session => null;
    void ITwitter.Start(string key, string secret) { }
    /// <summary>
    /// The login answers within the call, so a post gets to Compose without a frame passing.
    /// </summary>
    void ITwitter.LogIn(Action<object?> done, Action<string> failed) => done(this);
    void ITwitter.LogOut() { }
    void ITwitter.RequestEmail(object? session, Action<string> done, Action<string> failed) { }

    void ITwitter.Compose(object? session, string image, string text, Action<string> sent, Action<string> failed, Action cancelled)
    {
        _posts.Add($"{text} {image}");
        _end(sent, failed, cancelled);
    }

    /// <summary>
    /// The listener is kept so that a test can speak as the advert service.
    /// </summary>
    void IAdverts.Start(string gameId, IAdvertListener listener) => _listener = listener;
    void IAdverts.Stop(IAdvertListener listener) { }
    bool IAdverts.IsReady(string placement) => _isReady;
    void IAdverts.Show(string placement) { }
}
