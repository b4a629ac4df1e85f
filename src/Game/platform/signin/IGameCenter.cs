namespace Meridel;

internal interface IGameCenter
{
    bool IsSignedIn { get; }

    /// <summary>Names of the player's friends.</summary>
    IReadOnlyList<string> Friends { get; }

    void SignIn(Action<bool> done);

    /// <summary>Asks for the proof of who is signed in.</summary>
    void FetchIdentity(Action<GameCenterAccessToken> done);

    void ReportProgress(string achievement, double percent, Action<bool> done);
    void ReportScore(string leaderboard, long score, Action<bool> done);
    void ShowAchievements();
    void ShowLeaderboard();
}
