namespace Meridel;

/// <summary>Shows web pages over the game.</summary>
internal interface IWebView
{
    /// <param name="over">The element that the page covers; null: the whole screen.</param>
    /// <param name="finished">Called with the HTTP status of each page. That of an earlier call is forgotten.</param>
    void Show(string address, UiRect? over, Action<int> finished);

    void Close();
}

/// <summary>Leaves the page to the player's browser, which never tells what became of it.</summary>
internal sealed class BrowserView : IWebView
{
    public void Show(string address, UiRect? over, Action<int> finished) => App.OpenLink(address);

    public void Close() { }
}
