namespace Game.Tests;

public sealed class UIWebViewControlTests : TestGame, IWebView
{
    private readonly IWebView _former = OutsideServices.WebView;
    private readonly Node _host = new("Web") { Tag = "UIWeb" };
    private readonly List<string> _heard = [];
    private Action<int> _finished = null!;

    public override void Dispose()
    {
        OutsideServices.WebView = _former;
        _host.DestroyNow();
        base.Dispose();
    }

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

    [Fact]
    public void On_a_desktop_the_browser_shows_web_pages_and_nothing_else()
    {
        UIWebViewControl.InitCallback(null, "https://news", null, null);
        UIWebViewControl.InitCallback(null, "file:///etc/passwd", null, null);

        ExpectError("it is no web address");
        Assert.Equal("https://news/", Front.LastLink!.AbsoluteUri);
    }

    void IWebView.Show(string address, UiRect? over, Action<int> finished)
    {
        _heard.Add("open");
        _finished = finished;
    }

    void IWebView.Close() => _heard.Add("close");
}
