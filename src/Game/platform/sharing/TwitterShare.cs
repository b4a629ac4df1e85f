namespace Meridel;

/// <summary>Lets the player post a text, a link and the game's picture.</summary>
public sealed class TwitterShare : Component
{
    public const string Share_Icon_Big_Image_name = "/Logo/share_icon_big.png";

    private Action<bool>? shareResultEvent;
    private string shareTitle = "", shareContent = "", shareUrl = "";

    /// <summary>The first one there was.</summary>
    public static TwitterShare? Instance { get; private set; }

    private static ITwitter Twitter => OutsideServices.Twitter;

    /// <param name="callBack">Whether the post was sent. Not called when the player does not get as far as writing it.</param>
    /// <param name="title">Only for the log.</param>
    public void startLogin(Action<bool>? callBack, string url, string? title, string content)
    {
        shareTitle = string.IsNullOrEmpty(title) ? "New" : title;
        shareContent = content;
        shareUrl = url;
        shareResultEvent = callBack;
        Repo.Log("startLogin()");
        Twitter.LogIn(LoginCompleteWithCompose, error =>
        {
            Twitter.LogOut();
            Repo.Log($"Twitter.LogIn {shareTitle} error={error}");
        });
    }

    public void LoginCompleteWithEmail(object? session) =>
        Twitter.RequestEmail(session, RequestEmailComplete, error => Repo.Log("Twitter.RequestEmail error=" + error));

    public void RequestEmailComplete(string email) => LoginCompleteWithCompose(Twitter.Session);

    public void LoginCompleteWithCompose(object? session)
    {
        if (session is null)
            Repo.Log("LoginCompleteWithCompose session is null");

        // An update may have brought a newer picture than the installed one.
        var updated = PathTool.PersistencePath_Twitter + Share_Icon_Big_Image_name;
        var image = FileUtility.FileExist(updated) ? "file://" + updated : App.PackageFolder + Share_Icon_Big_Image_name;
        Repo.Log("LoginCompleteWithCompose twitter share imageUri = " + image);
        Twitter.Compose(session, image, shareContent + shareUrl,
            sent: id => Finish(true, "Tweet Success, tweetId=" + id),
            failed: error => Finish(false, "Tweet Failed " + error),
            cancelled: () => Finish(false, "Compose cancelled"));
    }

    protected override void OnCreated()
    {
        if (!Instance.Exists())
            Instance = this;

        Twitter.Start(ServiceSettings.TwitterKey, ServiceSettings.TwitterSecret);
    }

    private void Finish(bool isSent, string line)
    {
        Repo.Log(line);
        shareResultEvent?.Invoke(isSent);
    }
}
