namespace Meridel;

/// <summary>Asks the player before the screens of the scripts exist. <c>ResourceUpdateDialogBox</c> puts itself here.</summary>
internal static class StartDialogs
{
    /// <summary>Message, button, title, and what the button does.</summary>
    public static Action<string, string, string, Action> ShowOK = (message, _, _, _) => Repo.LogError($"No dialog for: {message}");

    /// <summary>Message, cancel button, OK button, title, and what the two do.</summary>
    public static Action<string, string, string, string, Action, Action> ShowYesNo =
        (message, _, _, _, _, _) => Repo.LogError($"No dialog for: {message}");

    public static Action Hide = () => { };
}
