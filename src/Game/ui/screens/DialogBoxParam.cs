namespace Meridel;

public enum DialogBoxType { None, DialogBoxOK, DialogBoxYesNo, UpdateTipsPanel, Announce }

/// <summary>What a dialog says, and what its buttons do.</summary>
public sealed class DialogBoxParam
{
    public DialogBoxType dialogType;
    public string? strMsg, strCancelBtnTxt, strOkBtnTxt, tittleTxt;
    public Action? cOkCallback, cCancelCallback;
}
