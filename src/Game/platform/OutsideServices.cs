namespace Meridel;

/// <summary>
/// What the game reaches through other people's libraries. A desktop has none of them, so a stand-in plays each one and
/// says so honestly. A build that has the real one puts it here.
/// </summary>
internal static class OutsideServices
{
    public static INativeSide Native = new DesktopSide();
    public static IGooglePlay GooglePlay = new NoAccounts();
    public static IGameCenter GameCenter = new NoAccounts();
    public static IAppleSignIn Apple = new NoAccounts();
    public static IFacebook Facebook = new NoFacebook();
    public static ITwitter Twitter = new NoTwitter();
    public static IAdverts Adverts = new NoAdverts();
    public static IAnalytics Analytics = new EventFile();
    public static IAttribution Attribution = new EventFile();
    public static IPushMessages PushMessages = new NoPushMessages();
    public static IWebView WebView = new BrowserView();
}
