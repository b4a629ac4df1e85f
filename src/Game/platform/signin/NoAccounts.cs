/*
 * Answers for Google Play, Game Center and Apple sign-in alike, keeps no state and calls back
 * before the method returns, so the login choice comes back at once.
 */
namespace Meridel;

/// <summary>A machine without these accounts. Every sign-in ends as if the player had cancelled it.</summary>
internal sealed class NoAccounts : IGooglePlay, IGameCenter, IAppleSignIn
{
    public bool IsSignedIn => false;
    public string? ServerAuthCode => null;
    public IReadOnlyList<string> Friends => [];

    public void Activate() { }
    public void SignIn(Action<bool> done) => done(false);
    public void SignOut() { }
    /// <summary>
    /// The text counts as an error because it is not null, which is what OnAppleIdLogin tests.
    /// </summary>
    public void LogIn(Action<AppleIdLogin> done) => done(new("cancelled"));
    /// <summary>
    /// Never calls back. GameCenterManager asks for the identity only after a successful sign-in,
    /// which SignIn here does not give.
    /// </summary>
    public void FetchIdentity(Action<GameCenterAccessToken> done) { }
    public void ReportProgress(string achievement, double percent, Action<bool> done) => done(false);
    public void ReportScore(string leaderboard, long score, Action<bool> done) => done(false);
    public void ShowAchievements() { }
    public void ShowLeaderboard() { }
}
