/*
 * Names the numeric ids by which LanguageInternal.String finds its texts. Each value is a key into
 * the loaded table, so a number changed here without its row gives another text or an empty one.
 * The constants are grouped by use, not sorted, so look through all groups before taking a new
 * number.
 */
namespace Meridel;

/// <summary>Ids of the texts in <see cref="LanguageInternal"/>.</summary>
internal static class BuiltInText
{
    // What the start is doing.
    public const int CheckingFiles = 10002;
    public const int Loading = 10006;
    public const int Connecting = 10016;
    public const int Downloading = 10019;
    public const int ComparingFiles = 10020;
    public const int DownloadingFiles = 10021;
    public const int CopyingFiles = 10022;
    public const int Unpacking = 10023;
    public const int Verifying = 10024;
    public const int Saving = 10025;
    public const int CleaningUp = 10026;
    public const int UpToDate = 10027;
    public const int UnpackingFiles = 10030;
    public const int VerifyingFiles = 10031;
    public const int Done = 10032;
    public const int Version = 10045;

    // Dialogs and their buttons.
    public const int NoWifi = 10007;
    public const int Quit = 10008;
    public const int Skip = 10009;
    public const int Ok = 10010;
    public const int Update = 10011;
    public const int Reconnect = 10012;
    public const int AskRetry = 10013;
    public const int AskDownload = 10014;
    public const int AskDownloadNoWifi = 10015;
    public const int InstallNewVersion = 10018;
    public const int TryAgain = 10049;
    public const int UpdateTitle = 10046;
    public const int NoticeTitle = 10047;

    // Failures.
    public const int VersionUnreadable = 10003;
    public const int CannotStart = 10004;
    public const int CopyFailed = 10005;
    /// <summary>
    /// Ids are counted up from here, so a reason inserted in the middle of that enum shifts the
    /// texts of all later ones.
    /// </summary>
    public const int FirstUpdateFailure = 10033; // the others follow in the order of UpdateFailedReason
    /// <summary>
    /// Equals FirstUpdateFailure + 4, so it lies on the id that offset 4 leads to.
    /// </summary>
    public const int FilesDamaged = 10037;
    public const int UpdateFailed = 10044;
    public const int DiskFull = 10048;
}
