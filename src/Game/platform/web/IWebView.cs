using System.Collections;

namespace Meridel;

/// <summary>Shows web pages over the game.</summary>
internal interface IWebView
{
    /// <param name="over">The element that the page covers; null: the whole screen.</param>
    /// <param name="finished">Called with the HTTP status of each page. That of an earlier call is forgotten.</param>
    void Show(string address, UiRect? over, Action<int> finished);

    void Close();
}

/// <summary>
/// Leaves the page to the player's browser. That never tells what became of it, so the game asks for the page first, and
/// opens only one that is there.
/// </summary>
internal sealed class BrowserView : IWebView
{
    private const int Found = 200, NoBrowser = 20510; // a status, and a text

    private WebRequest? _page;

    public void Show(string address, UiRect? over, Action<int> finished)
    {
        Close();
        _page = OwnFolders.Request(address, maxBytes: 0); // the status comes before the first byte
        Game.Instance!.Run(Open(address, _page, finished));
    }

    public void Close()
    {
        _page?.Dispose();
        _page = null;
    }

    private IEnumerator Open(string address, WebRequest page, Action<int> finished)
    {
        yield return page;
        if (page != _page)
            yield break;

        if (page.Status == Found && !App.OpenLink(address))
            TipsType.ShowTipsOne(NoBrowser);

        finished(page.Status);
    }
}
