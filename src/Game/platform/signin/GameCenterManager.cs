/*
 * Signs the player in to Game Center and sends it achievement progress and scores. Startup begins
 * the sign-in and HandleAuthenticated gets the outcome: success leads on to FetchIdentity, and its
 * proof goes through LandingMessageControl.GameCenterCallBack to the login script, while a failure
 * brings back the login choice. Reports and screens test IsSignedIn at the moment of the call. The
 * answers to reports go to the log alone.
 */
using System.Globalization;

namespace Meridel;

/// <summary>Game Center: sign-in, achievements and leaderboards. Without a signed-in player nothing is reported or shown.</summary>
public sealed class GameCenterManager
{
    public static GameCenterManager Instance { get; } = new();

    private static IGameCenter Center => OutsideServices.GameCenter;

    public void Startup() => Center.SignIn(HandleAuthenticated);

    /// <summary>
    /// After a success the login goes on only once FetchIdentity calls back. Until then the script
    /// hears neither of a login nor of a failure.
    /// </summary>
    public void HandleAuthenticated(bool success)
    {
        LogResult("HandleAuthenticated", success);
        if (success)
            Center.FetchIdentity(token => LandingMessageControl.GameCenterCallBack(true, token));
        else
            LandingMessageControl.GameCenterCallBack(false, null);
    }

    /// <summary>
    /// The progress is handed on unchanged as a percentage, so half done is 50, not 0.5. What is
    /// reported while nobody is signed in is dropped, not kept for later.
    /// </summary>
    public void ReportProgress(string achievementId, double progress)
    {
        if (Center.IsSignedIn)
            Center.ReportProgress(achievementId, progress, HandleProgressReported);
    }

    public void ReportScore(string leaderboardId, long score)
    {
        if (Center.IsSignedIn)
            Center.ReportScore(leaderboardId, score, HandleScoreReported);
    }

    public void ShowAchievements()
    {
        if (Center.IsSignedIn)
            Center.ShowAchievements();
    }

    public void ShowLeaderboard()
    {
        if (Center.IsSignedIn)
            Center.ShowLeaderboard();
    }

    public void HandleFriendsLoaded(bool success)
    {
        LogResult("HandleFriendsLoaded", success);
        LogEach("* friend = ", Center.Friends);
    }

    public void HandleAchievementsLoaded(IReadOnlyList<object> achievements)
    {
        Repo.Log("* HandleAchievementsLoaded");
        LogEach("* achievement = ", achievements);
    }

    public void HandleAchievementDescriptionsLoaded(IReadOnlyList<object> achievementDescriptions)
    {
        Repo.Log("*** HandleAchievementDescriptionsLoaded");
        LogEach("* achievementDescription = ", achievementDescriptions);
    }

    public void HandleProgressReported(bool success) => LogResult("HandleProgressReported", success);

    public void HandleScoreReported(bool success) => LogResult("HandleScoreReported", success);

    private static void LogResult(string step, bool success)
    {
        // Tested first so that the text is not even built when logging is off.
        if (Repo.IsLog)
            Repo.Log($"*** {step}: success = {success}");
    }

    private static void LogEach(string label, IReadOnlyList<object> items)
    {
        foreach (var item in items)
            Repo.Log(label + item);
    }
}

/// <summary>Game Center's proof of who the player is. The login server checks it.</summary>
public sealed class GameCenterAccessToken
{
    /// <summary>
    /// All are empty until filled in. Timestamp stays text, and GetTimestamp turns it into a
    /// number: "1500" gives 1500, while "", "12.5" or a number too large for a long gives 0.
    /// </summary>
    public string PublicKeyUrl = "", Signature = "", Salt = "", Timestamp = "", BundleId = "", PlayerID = "";

    /// <summary>0 when it is no number.</summary>
    public long GetTimestamp() => long.TryParse(Timestamp, NumberStyles.Integer, CultureInfo.InvariantCulture, out var time) ? time : 0;
}
