namespace Meridel;

public enum DialogBoxType { None, DialogBoxOK, DialogBoxYesNo, UpdateTipsPanel, Announce }

/// <summary>What a dialog says, and what its buttons do. Some have no cancel button, and some a title of their own.</summary>
internal sealed record DialogBoxParam(
    DialogBoxType dialogType, string strMsg, string? strCancelBtnTxt, string strOkBtnTxt, string? tittleTxt,
    Action? cOkCallback, Action? cCancelCallback);
