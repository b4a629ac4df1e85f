/*
 * Puts the decisions of an update before the player and ties each button to what follows. Download
 * questions end in one of the confirm methods of Work or, when a required download is refused, in
 * quitting. Failures lead to a retry or to quitting, depending on the reason and on whether the
 * disk is full. ReadTexts has to run before the first question, since the captions are empty until
 * then.
 */
using System.Collections;
using static Meridel.UpdateFailedReason;

namespace Meridel;

// What the player is asked or told, in a dialog.
public sealed partial class ResourceUpdatePanel
{
    private const string Title = "PROMPT";
    private const int CarrierNetwork = 1;

    /// <summary>On a line of its own.</summary>
    public static string NAME_TEXT_NO_WIFI { get; private set; } = "";
    public static string NAME_BTN_TXT_CANCEL { get; private set; } = "";
    public static string NAME_BTN_TXT_SKIP { get; private set; } = "";
    public static string NAME_BTN_TXT_OK { get; private set; } = "";
    public static string NAME_BTN_TXT_UPDATE { get; private set; } = "";
    public static string NAME_BTN_TXT_RECONNECT { get; private set; } = "";

    // The table of these texts is gone after the start; scripts go on using them.
    private static void ReadTexts()
    {
        NAME_TEXT_NO_WIFI = "\n" + LanguageInternal.String(BuiltInText.NoWifi);
        // The cancel caption holds the text for quitting, which is what the buttons that carry it
        // do. A refusal that lets the start go on uses the skip caption instead.
        NAME_BTN_TXT_CANCEL = LanguageInternal.String(BuiltInText.Quit);
        NAME_BTN_TXT_SKIP = LanguageInternal.String(BuiltInText.Skip);
        NAME_BTN_TXT_OK = LanguageInternal.String(BuiltInText.Ok);
        NAME_BTN_TXT_UPDATE = LanguageInternal.String(BuiltInText.Update);
        NAME_BTN_TXT_RECONNECT = LanguageInternal.String(BuiltInText.Reconnect);
    }

    // Sizes are in bytes.
    public void ConfirmUpdateResource(int nDownloadSize) =>
        DemandDownload(Filled(BuiltInText.AskDownload, nDownloadSize));

    public void ConfirmUpdateOptionalResource(int nDownloadSize)
    {
        // The warning is added to the end only on CarrierNetwork. NAME_TEXT_NO_WIFI begins with a
        // line break, so it needs no separator here.
        var warning = App.Network == CarrierNetwork ? NAME_TEXT_NO_WIFI : "";
        OfferDownload(Filled(BuiltInText.AskDownload, nDownloadSize) + warning);
    }

    public void ConfirmUpdateResourceNoWifi(int nDownloadSize) =>
        DemandDownload(Filled(BuiltInText.AskDownloadNoWifi, nDownloadSize));

    public void ConfirmUpdateOptionalResourceNoWifi(int nDownloadSize) =>
        OfferDownload(Filled(BuiltInText.AskDownloadNoWifi, nDownloadSize));

    public void ConfirmedToDownloadAllUpdateFiles() => Work.ConfirmToDownloadAllUpdateFiles();

    public void ConfirmedNotDownloadOptionalUpdateFiles() => Work.ConfirmNotDownloadOptionalUpdateFiles();

    public void ProcessUpdateFailed(UpdateFailedReason eReason)
    {
        // The missing connection is tested first, so it offers a reconnect even when the disk is
        // full. A full disk also allows another try; other failures leave only quitting.
        if (eReason == UFR_NO_NETOWRK_CONNECTION)
            CheckInternetReachability();
        else if (Work.IsDiskFull)
            OfferRetry(BuiltInText.DiskFull, LanguageInternal.String(BuiltInText.TryAgain));
        else
            ShowUpdateFailedMessageBox(GetUpdateFailedString(eReason));
    }

    public string GetUpdateFailedString(UpdateFailedReason eReason)
    {
        // A full disk overrides the reason passed in.
        if (Work.IsDiskFull)
            return LanguageInternal.String(BuiltInText.DiskFull);

        var isKnown = eReason is >= UFR_NO_NETOWRK_CONNECTION and <= UFR_DELETE_CACHE_DIR_FAILED;
        // The failure texts must stand in the same order as the reasons, without gaps.
        // UFR_NO_NETOWRK_CONNECTION gives place 0 and so FirstUpdateFailure itself, the reason
        // after it gives FirstUpdateFailure + 1, and so on. A reason outside the range gets the
        // general text, so a new one at the end needs both its own text and a wider range.
        var place = eReason - UFR_NO_NETOWRK_CONNECTION;
        return LanguageInternal.String(isKnown ? BuiltInText.FirstUpdateFailure + place : BuiltInText.UpdateFailed);
    }

    public void CheckInternetReachability() => OfferRetry(BuiltInText.AskRetry, NAME_BTN_TXT_RECONNECT);

    public void RetryCheckInternet()
    {
        // The tip changes at once, while the work itself starts a second later in the coroutine.
        SetProgressTip(LanguageInternal.String(BuiltInText.Connecting), showProgress: false);
        Run(WaitForRetryCheckInternet());
    }

    public IEnumerator WaitForRetryCheckInternet()
    {
        yield return Wait.Seconds(1);

        Work.Start();
        Work.StartCheckAssetsVersion();
        m_eUpdateStatus = UpdateStatus.US_INVALID; // the same failure again is news
    }

    public void ShowUpdateFailedMessageBox(string strMsg) => ShowAlertDialogSingle(Title, strMsg, QuitApplication, NAME_BTN_TXT_CANCEL);

    public void ShowAlertDialogSingle(string title, string info, Action? callBack, string callBackText) =>
        ResourceUpdateDialogBox.ShowDialogBoxOK(info, callBackText, title, callBack);

    /// <summary>
    /// The title comes first here but after the captions in the dialog's method, and all of them
    /// are strings, so keep an eye on the order.
    /// </summary>
    public void ShowAlertDialog(string title, string info, Action? cancelFun, Action? okFun, string cancelText, string callBackText) =>
        ResourceUpdateDialogBox.ShowDialogBoxYesNo(info, cancelText, callBackText, title, cancelFun, okFun);

    public void ShowAnnounceMessageBox(string strMsg) =>
        ResourceUpdateDialogBox.ShowAnnounceDialogBoxPanel(strMsg, NAME_BTN_TXT_OK, QuitApplication);

    public void QuitApplication() => App.Quit();

    public string GetFileSizeString(int nSize)
    {
        const int Megabyte = 1 << 20;

        // Whole kilobytes, rounded down: 1535 bytes give "1Kb", and anything under 1024 gives
        // "0Kb".
        if (nSize < Megabyte)
            return $"{nSize / 1024}Kb";

        // Exact megabytes go without decimals: 2097152 bytes give "2Mb", 1572864 give "1.50Mb".
        // The cast to float keeps the fraction that an integer division would drop.
        return nSize % Megabyte == 0 ? $"{nSize / Megabyte}Mb" : $"{nSize / (float)Megabyte:0.00}Mb";
    }

    /// <summary>
    /// The message is the number of a built-in text, the button a finished caption. Cancel quits;
    /// the other button starts the check again.
    /// </summary>
    private void OfferRetry(int message, string button) => ShowAlertDialog(
        Title, LanguageInternal.String(message), QuitApplication, RetryCheckInternet, NAME_BTN_TXT_CANCEL, button);

    private void OfferDownload(string message) => AskForDownload(message, NAME_BTN_TXT_SKIP, ConfirmedNotDownloadOptionalUpdateFiles);

    /// <summary>
    /// Differs from OfferDownload in the refusal alone: here it quits the application, there it
    /// tells Work to go on without the optional files.
    /// </summary>
    private void DemandDownload(string message) => AskForDownload(message, NAME_BTN_TXT_CANCEL, QuitApplication);

    private void AskForDownload(string message, string cancelText, Action cancel) =>
        ResourceUpdateDialogBox.ShowUpdateTipsPanel(message, cancelText, NAME_BTN_TXT_UPDATE, cancel, ConfirmedToDownloadAllUpdateFiles);

    // A text with a wrong placeholder shows as it is.
    private string Filled(int text, int size) =>
        LanguageInternal.String(text).Replace("{0}", GetFileSizeString(size)).Replace("{1}", NAME_TEXT_NO_WIFI);
}
