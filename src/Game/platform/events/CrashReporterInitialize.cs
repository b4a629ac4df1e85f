namespace Meridel;

/// <summary>Starts the services that count players and events, and lets scripts report to them.</summary>
public sealed partial class CrashReporterInitialize : Component, IAppEvents
{
    private static volatile AnalyticsStatus m_DependencyStatus = AnalyticsStatus.Unavailable; // set on another thread

    /// <summary>The analytics service works on this machine. Known soon after the start.</summary>
    public static bool FirebaseAvailable => m_DependencyStatus == AnalyticsStatus.Available;

    /// <summary>Where push messages for this installation are sent.</summary>
    public static string firebaseMessagingToken { get; private set; } = "";

    /// <summary>Begins to listen for push messages.</summary>
    public void InitializeFirebase()
    {
        OutsideServices.PushMessages.Listen(LogMessage, token =>
        {
            if (Repo.IsLog)
                Repo.Log("Received a registration token");

            firebaseMessagingToken = token;
        });
        if (Repo.IsLog)
            Repo.Log("Firebase Messaging Initialized");
    }

    public void AppPaused(bool paused)
    {
        if (!paused)
            ActivateFacebook();
    }

    public void AppFocused(bool focused) { }

    protected override void OnCreated()
    {
        ActivateFacebook();
        AdjustSDK.InitAdjust();
    }

    protected override void OnStarted() => OutsideServices.Analytics.Check(status =>
    {
        m_DependencyStatus = status;
        if (status != AnalyticsStatus.Available)
        {
            Repo.LogError($"Could not resolve all Firebase dependencies: {status}");
            return;
        }

        Repo.Log(ELogType.Init, "Firebase is ready to use.");
        OutsideServices.Analytics.Enable();
    });

    private static void LogMessage(PushMessage message)
    {
        if (!Repo.IsLog)
            return;

        Repo.Log("Received a new message");
        if (message.Notification is var (title, body))
        {
            Repo.Log("title: " + title);
            Repo.Log("body: " + body);
        }

        if (message.From.Length > 0)
            Repo.Log("from: " + message.From);

        if (message.Link is { } link)
            Repo.Log("link: " + link);

        if (message.Data.Count == 0)
            return;

        Repo.Log("data:");
        foreach (var (key, value) in message.Data)
            Repo.Log($"  {key}: {value}");
    }
}
