using System.Collections;

namespace Meridel;

/// <summary>Marks the object that has the web view.</summary>
public sealed class UIWebView : Component;

/// <summary>Opens web pages over an element of the interface or over the whole screen.</summary>
public static class UIWebViewControl
{
    private static UIWebView? _uiWebView;

    public static void Init(Node? obj, string _url, Action? errorCB, Action? loadCB) { }

    /// <param name="errorCB">The page did not load; it is closed then.</param>
    /// <param name="loadCB">The page is on its way.</param>
    public static void InitCallback(Node? obj, string _url, Action? errorCB, Action? loadCB)
    {
        Repo.Log("InitCallback ...");
        if (!_uiWebView.Exists() && Scenes.FindTagged("UIWeb") is { } host)
            _uiWebView = host.Get<UIWebView>() ?? host.Add<UIWebView>();

        if (_uiWebView.Exists())
            Game.Instance!.Run(InitWebView(obj, _url, errorCB, loadCB));
        else
            Repo.Log("Can't find UIWebView Object..");
    }

    public static IEnumerator InitWebView(Node? obj, string _url, Action? errorCB, Action? loadCB)
    {
        ShowWebView(obj, _url, errorCB, loadCB);
        yield break;
    }

    public static void ShowWebView(Node? obj, string _url, Action? errorCB, Action? loadCB)
    {
        Repo.Log("ShowWebView " + _url);
        OutsideServices.WebView.Show(_url, obj.OrNull()?.Get<UiRect>(), status =>
        {
            Repo.Log($"Web page finished: {status}");
            if (status == 200)
                return;

            errorCB?.Invoke();
            CloseUIWeb();
        });
        loadCB?.Invoke();
    }

    public static void CloseUIWeb()
    {
        OutsideServices.WebView.Close();
        _uiWebView?.DestroyNow();
        _uiWebView = null;
    }
}
