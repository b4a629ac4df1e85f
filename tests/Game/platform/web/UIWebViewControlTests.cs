/*
 * Tests UIWebViewControl in two ways. In the first test the class itself stands in for the
 * platform's web view: Show keeps the callback, and the test then reports a status through it. The
 * other tests use the web view that was there before and look at Front.LastLink to see whether a
 * browser was sent to the page.
 */
namespace Game.Tests;

public sealed class UIWebViewControlTests : TestGame, IWebView
{
    /// <summary>
    /// Read before a test puts itself in its place, so Dispose can give it back.
    /// </summary>
    private readonly IWebView _former = OutsideServices.WebView;
    private readonly Node _host = new("Web") { Tag = "UIWeb" };
    private readonly List<string> _heard = [];
    /// <summary>
    /// Filled by Show, which InitCallback must reach before it returns, because the test calls this
    /// on the next line.
    /// </summary>
    private Action<int> _finished = null!;

    public override void Dispose()
    {
        OutsideServices.WebView = _former;
        _host.DestroyNow();
        base.Dispose();
    }

    /// <summary>
    /// Both statuses begin with "open, loading". With 404 the error callback comes first and only
    /// then the close.
    /// </summary>
    [Theory]
    [InlineData(200, "open, loading")]
    [InlineData(404, "open, loading, error, close")]
    public void A_page_that_does_not_load_is_closed(int status, string heard)
    {
        OutsideServices.WebView = this;

        UIWebViewControl.InitCallback(null, "https://news", () => _heard.Add("error"), () => _heard.Add("loading"));
        _finished(status);

        Assert.Equal(heard, string.Join(", ", _heard));
        UIWebViewControl.CloseUIWeb();
    }

    [Theory]
    [InlineData("news.html", true)]
    [InlineData("gone.html", false)]
    public void On_a_desktop_the_browser_shows_the_pages_that_are_there(string page, bool isThere)
    {
        using var server = new FileServer();
        server.Files["news.html"] = new byte[100];
        var address = $"{server.Address}/web/{page}";
        var hasFailed = false;

        UIWebViewControl.InitCallback(null, address, () => hasFailed = true, null);
        // Either outcome ends the wait, so a page that is wrongly refused fails the assertion
        // below and not the wait.
        FramesUntil(() => hasFailed || Front.LastLink?.AbsoluteUri == address);

        Assert.Equal(isThere, !hasFailed);
    }

    [Theory]
    [InlineData("http://127.0.0.1:1/")] // where nobody answers
    [InlineData("file:///etc/passwd")]
    public void What_is_no_page_is_an_error_and_never_opened(string address)
    {
        var hasFailed = false;

        UIWebViewControl.InitCallback(null, address, () => hasFailed = true, null);
        FramesUntil(() => hasFailed);

        Assert.NotEqual(address, Front.LastLink?.AbsoluteUri);
    }

    void IWebView.Show(string address, UiRect? over, Action<int> finished)
    {
        _heard.Add("open");
        _finished = finished;
    }

    void IWebView.Close() => _heard.Add("close");
}
