/*
 * Asks the player one question at a time in one of three layouts: an update offer, a box with one
 * or two buttons, or an announcement. The static Show methods pack their arguments into a
 * DialogBoxParam and hand it to Ask, which shows it on the existing box or queues it and activates
 * the box's node. OnCreated then takes the first question from the queue. A button ends in Close,
 * which hides the box, runs the answer and moves on to the next waiting question.
 */
using static Meridel.DialogBoxType;

namespace Meridel;

/// <summary>
/// The one dialog that needs no scripts. It is made with the first question; what is asked before there is a place for
/// it waits.
/// </summary>
public sealed class ResourceUpdateDialogBox : Component
{
    private static ResourceUpdateDialogBox? _instance;
    /// <summary>
    /// Filled only while there is no box; OnCreated and Close take one question at a time from it,
    /// in the order asked.
    /// </summary>
    private static readonly Queue<DialogBoxParam> _showQueue = new();

    // Whether to download.
    public Node? m_updateTipsPanel;
    public UILabel? m_updateTipsMsg, m_updateTittleMsg, m_updateTipsCancelBtnTxt, m_updateTipsUpdateBtnTxt;
    public Button? m_updateTipsCancelBtn, m_updateTipsUpdateBtn;

    // With two buttons (group 1) or one.
    public Node? m_dialogBoxPanel, m_dialogBoxGroup1, m_dialogBoxGroup2;
    public UILabel? m_dialogBoxMessage, m_dialogBoxTittleMessage;
    public UILabel? m_dialogBoxGroup1CancelBtnText, m_dialogBoxGroup1OkBtnTxt, m_dialogBoxGroup2OkBtnTxt;
    public Button? m_dialogBoxGroup1CancelBtn, m_dialogBoxGroup1OkBtn, m_dialogBoxGroup2OkBtn;

    // An announcement, under a title of its own.
    public Node? m_announceDialogBoxPanel;
    public UILabel? m_announceMessage, m_announceTittleMessage, m_dialogBoxOkBtnTxt;
    public Button? m_dialogBoxOkBtn;

    /// <summary>
    /// These belong to the question on show, and Show replaces both with each new one.
    /// </summary>
    private Action? m_cOkCallback, m_cCancelCallback;

    public static void ShowDialogBoxOK(string strMsg, string strOkBtnTxt, string tittleTxt, Action? cOkCallback) =>
        Ask(new(DialogBoxOK, strMsg, null, strOkBtnTxt, tittleTxt, cOkCallback, null));

    /// <summary>
    /// Here the cancel callback comes before the OK callback, in DialogBoxParam after it. Both have
    /// the same type, so the compiler would not notice a swap.
    /// </summary>
    public static void ShowDialogBoxYesNo(
        string strMsg, string strCancelBtnTxt, string strOkBtnTxt, string tittleTxt, Action? cCancelCallback, Action? cOkCallback) =>
        Ask(new(DialogBoxYesNo, strMsg, strCancelBtnTxt, strOkBtnTxt, tittleTxt, cOkCallback, cCancelCallback));

    public static void ShowUpdateTipsPanel(
        string strMsg, string strCancelBtnTxt, string strOkBtnTxt, Action? cCancelCallback, Action? cUpdateCallback) =>
        Ask(new(UpdateTipsPanel, strMsg, strCancelBtnTxt, strOkBtnTxt, null, cUpdateCallback, cCancelCallback));

    public static void ShowAnnounceDialogBoxPanel(string strMsg, string strOkBtnTxt, Action? cOkCallback) =>
        Ask(new(Announce, strMsg, null, strOkBtnTxt, null, cOkCallback, null));

    /// <summary>The question has answered itself.</summary>
    internal static void Hide() => _instance?.Close(null);

    public void OkCallback() => Close(m_cOkCallback);

    public void CancelCallback() => Close(m_cCancelCallback);

    protected override void OnCreated()
    {
        _instance = this;
        // The buttons are wired once. Each handler reads the callback field when clicked, so it
        // runs the answer of the question then on show.
        m_updateTipsCancelBtn?.Clicked.Add(_ => CancelCallback());
        m_dialogBoxGroup1CancelBtn?.Clicked.Add(_ => CancelCallback());
        m_updateTipsUpdateBtn?.Clicked.Add(_ => OkCallback());
        m_dialogBoxGroup1OkBtn?.Clicked.Add(_ => OkCallback());
        m_dialogBoxGroup2OkBtn?.Clicked.Add(_ => OkCallback());
        m_dialogBoxOkBtn?.Clicked.Add(_ => OkCallback());
        ShowNext();
    }

    protected override void OnDestroyed()
    {
        // The queue is static and would outlive the box, so questions still waiting are dropped
        // together with their callbacks.
        _instance = null;
        _showQueue.Clear();
    }

    private static void Ask(DialogBoxParam question)
    {
        if (_instance is not null)
        {
            // This takes the place of a question still on show, whose callbacks are then not run.
            _instance.Show(question);
            return;
        }

        // The question must be in the queue before the box is activated, since OnCreated looks
        // there for what to show.
        _showQueue.Enqueue(question);
        // Without a place the question stays queued, and the next call of Ask looks for the place
        // again.
        if (Scenes.Find("DialogPanelTemp") is not { } place)
            return;

        if (Utility.FindGO(place, "ResourceUpdateDialogBox") is { } box)
            box.Active = true;
        else
            Repo.LogError($"No dialog below DialogPanelTemp for: {question.strMsg}");
    }

    private void ShowNext()
    {
        if (_showQueue.TryDequeue(out var question))
            Show(question);
    }

    private void Show(DialogBoxParam question)
    {
        // The type decides which panel is visible. DialogBoxOK and DialogBoxYesNo share
        // m_dialogBoxPanel and differ in the group of buttons.
        var type = question.dialogType;
        m_cOkCallback = question.cOkCallback;
        m_cCancelCallback = question.cCancelCallback;
        m_updateTipsPanel?.Active = type == UpdateTipsPanel;
        m_dialogBoxPanel?.Active = type is DialogBoxOK or DialogBoxYesNo;
        m_dialogBoxGroup1?.Active = type == DialogBoxYesNo;
        m_dialogBoxGroup2?.Active = type == DialogBoxOK;
        m_announceDialogBoxPanel?.Active = type == Announce;

        switch (type)
        {
            case UpdateTipsPanel:
                m_updateTittleMsg?.text = LanguageInternal.String(BuiltInText.UpdateTitle);
                m_updateTipsMsg?.text = question.strMsg;
                m_updateTipsCancelBtnTxt?.text = question.strCancelBtnTxt ?? "";
                m_updateTipsUpdateBtnTxt?.text = question.strOkBtnTxt;
                break;
            case Announce:
                m_announceMessage?.text = question.strMsg;
                m_dialogBoxOkBtnTxt?.text = question.strOkBtnTxt;
                break;
            // Both groups get their captions here, though only the one chosen above is active.
            default:
                m_dialogBoxTittleMessage?.text = question.tittleTxt ?? "";
                m_dialogBoxMessage?.text = question.strMsg;
                m_dialogBoxGroup1CancelBtnText?.text = question.strCancelBtnTxt ?? "";
                m_dialogBoxGroup1OkBtnTxt?.text = question.strOkBtnTxt;
                m_dialogBoxGroup2OkBtnTxt?.text = question.strOkBtnTxt;
                break;
        }

        Node.Active = true;
    }

    /// <summary>
    /// The box is hidden before the answer runs, because the answer may ask something new through
    /// Ask, which activates the node again; hiding afterwards would take that question away. With A
    /// and B queued, OnCreated shows A, and closing A shows B unless A's answer opened a question
    /// itself. Null, as from Hide, closes without running either callback.
    /// </summary>
    private void Close(Action? answer)
    {
        Node.Active = false;
        answer?.Invoke();

        // The answer may have led to another question.
        if (!Node.Active)
            ShowNext();
    }
}
