/*
 * Checks how the update screen presents the state of ResourceUpdateManager and what the player's
 * answers set off. The tests write the manager's members through Set, run frames so that the
 * screen notices, then read its labels and the dialog and press buttons. The manager is a
 * singleton and the Network setting is shared too, so Dispose restarts the one and deletes the
 * other.
 */
using static Meridel.UpdateFailedReason;
using static Meridel.UpdateStatus;

namespace Game.Tests;

public sealed class ResourceUpdatePanelTests : ScreenTest
{
    private readonly ResourceUpdatePanel _screen;
    private readonly ResourceUpdateDialogBox _dialog;

    public ResourceUpdatePanelTests()
    {
        _dialog = MakeDialog();
        var root = MakeRoot("Update");
        _screen = root.Add<ResourceUpdatePanel>();
        // Smoothing and labels are set while the root is inactive, so that they are there when the
        // screen starts.
        _screen.smoothMode = true;
        _screen._progressTip = MakeLabel(root);
        _screen._progressTextDownloadSize = MakeLabel(root);
        _screen._progressText = MakeLabel(root);
        root.Active = true;
        Frame();
    }

    private static ResourceUpdateManager Update => ResourceUpdateManager.Instance;

    public override void Dispose()
    {
        Update.Start();
        Settings.Delete("Network");
        base.Dispose();
    }

    [Fact]
    public void The_update_may_begin_once_the_screen_is_there()
    {
        // Cleared first, so that the flag can be true afterwards only through the call below.
        Update.IsResourcesPrepared = false;
        Update.StartPrepareResource();

        Assert.True(Update.IsResourcesPrepared);
    }

    /// <summary>
    /// 3,670,016 bytes are 3.5 times 1,048,576, and half of that is 1.75Mb. One file of four is
    /// 25%. Decompressing has no total here, and 0 of 0 must read 0% instead of failing.
    /// </summary>
    [Theory]
    [InlineData(US_DOWNLOAD_FILE_LIST, "text 10019", "（1.75Mb/3.50Mb）", "50%")]
    [InlineData(US_COPY_FILES, "text 10022", "（1/4）", "25%")]
    [InlineData(US_DECOMPRESS_FILES, "text 10030", "（0/0）", "0%")]
    public void Steps_that_count_tell_what_is_done(UpdateStatus status, string tip, string count, string percent)
    {
        Set("m_nTotalDownloadSize", 3_670_016L);
        Set(nameof(Update.CurDownloadFileProgress), 0.5f);
        Set(nameof(Update.CurCopyFileCount), 1);
        Set(nameof(Update.TotalCopyFileCount), 4);
        // The status comes last, so that the numbers are in place when the screen takes notice of
        // the step.
        Set(nameof(Update.CurUpdateStatus), status);

        // The bar follows on its own, and must not write its value between these.
        for (var i = 0; i < 40; i++)
        {
            Frame();
            Assert.Equal(
                (tip, count, percent),
                (_screen._progressTip!.text, _screen._progressTextDownloadSize!.text, _screen._progressText!.text));
        }

        Assert.True(_screen.ProgressReached());
    }

    /// <summary>
    /// Kilobytes are cut, not rounded up: 1023 bytes give 0Kb, and 1,048,575 bytes, one short of a
    /// megabyte, give 1023Kb. Megabytes get two decimals unless they come out whole.
    /// </summary>
    [Theory]
    [InlineData(1023, "0Kb")]
    [InlineData(1_048_575, "1023Kb")]
    [InlineData(2_097_152, "2Mb")]
    [InlineData(1_572_864, "1.50Mb")]
    public void Sizes_are_rounded_for_reading(int bytes, string text) => Assert.Equal(text, _screen.GetFileSizeString(bytes));

    /// <summary>
    /// The carrier network adds text 10007 on a second line, while optional or ready decides the
    /// text of the other button. The size, 2,097,152 bytes, reads 2Mb.
    /// </summary>
    [Theory]
    [InlineData(US_PRE_DOWNLOAD_UPDATE_FILES_OPTIONAL_VIA_CARRIER_NETWORK, "2Mb?\ntext 10007", "text 10009")]
    [InlineData(US_PRE_DOWNLOAD_UPDATE_FILES_READY_VIA_CARRIER_NETWORK, "2Mb?\ntext 10007", "text 10008")]
    [InlineData(US_PRE_DOWNLOAD_UPDATE_FILES_OPTIONAL, "2Mb?", "text 10009")]
    [InlineData(US_PRE_DOWNLOAD_UPDATE_FILES_READY, "2Mb?", "text 10008")]
    public void The_download_waits_for_the_player(UpdateStatus status, string question, string otherButton)
    {
        Set("m_nTotalDownloadSize", 2_097_152L);
        Set(nameof(Update.CurUpdateStatus), status);
        Frame();

        Assert.Equal((question, otherButton), (_dialog.m_updateTipsMsg!.text, _dialog.m_updateTipsCancelBtnTxt!.text));
        _dialog.m_updateTipsUpdateBtn!.Clicked.Raise(_dialog.m_updateTipsUpdateBtn);
        // The status changes within the click, without a further frame.
        Assert.Equal(US_DOWNLOAD_FILE_LIST, Update.CurUpdateStatus);
    }

    [Fact]
    public void Without_a_connection_it_asks_again_and_again_whether_to_retry()
    {
        // With Network at 0 the game finds no connection, so a retry ends in the same failure and
        // the question returns.
        Settings.Set("Network", 0);
        Set(nameof(Update.CurFailedReason), UFR_NO_NETOWRK_CONNECTION);
        Set(nameof(Update.CurUpdateStatus), US_UPDATE_FAILED);

        for (var attempt = 0; attempt < 3; attempt++)
        {
            Frame();
            Assert.True(_dialog.IsRunning);
            Assert.Equal("text 10013", _dialog.m_dialogBoxMessage!.text);

            _dialog.m_dialogBoxGroup1OkBtn!.Clicked.Raise(_dialog.m_dialogBoxGroup1OkBtn);
            // A frame is about 0.033 seconds: 20 of them are 0.66, too early for the retry, and
            // the 12 below bring it to 1.056.
            Frame(20);
            Assert.False(_dialog.IsRunning); // it waits a second
            Assert.Equal("text 10016", _screen._progressTip!.text);
            Frame(12);
        }
    }

    [Fact]
    public void On_a_full_disk_the_player_can_make_room_and_try_again()
    {
        Settings.Set("Network", 0);
        // The reason names a failed download, yet the full disk decides both the question and the
        // tip.
        Set(nameof(Update.CurFailedReason), UFR_DOWNLOAD_FILE_LIST_FAILED);
        Set(nameof(Update.IsDiskFull), true);
        Set(nameof(Update.CurUpdateStatus), US_UPDATE_FAILED);
        Frame();

        Assert.Equal(("text 10048", "text 10048"), (_dialog.m_dialogBoxMessage!.text, _screen._progressTip!.text));
        Assert.Equal("text 10049", _dialog.m_dialogBoxGroup1OkBtnTxt!.text);

        _dialog.m_dialogBoxGroup1OkBtn!.Clicked.Raise(_dialog.m_dialogBoxGroup1OkBtn);
        Frame(32);
        // The retry has cleared the disk flag and then met the missing connection, which replaces
        // the old reason.
        Assert.Equal((UFR_NO_NETOWRK_CONNECTION, false), (Update.CurFailedReason, Update.IsDiskFull)); // a new run
    }

    private static void Set(string member, object value)
    {
        const System.Reflection.BindingFlags Any =
            System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.Public | System.Reflection.BindingFlags.NonPublic;
        var type = typeof(ResourceUpdateManager);
        // Tries a property first, then a field, public or not. A name that is neither ends in a
        // NullReferenceException, which matters for the one name written as a string.
        if (type.GetProperty(member, Any) is { } property)
            property.SetValue(Update, value);
        else
            type.GetField(member, Any)!.SetValue(Update, value);
    }
}
