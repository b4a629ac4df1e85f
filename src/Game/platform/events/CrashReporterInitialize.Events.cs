/*
 * Turns what happens in the game into named events and user properties for
 * OutsideServices.Analytics. The public methods choose the name and the parameters, LogChange
 * filters rank and score changes, and Log passes the event on. Login, sign-up, tutorial and user
 * details are dropped silently while FirebaseAvailable is false; the other events go to Log
 * without asking for it.
 */
namespace Meridel;

// One operation for each event. The services know events and values by the names that stand here.
public sealed partial class CrashReporterInitialize
{
    public static void SetUserId(string userId)
    {
        if (FirebaseAvailable)
            OutsideServices.Analytics.SetUserId(userId);
    }

    public static void SetUserPropertyForSignUp(string property)
    {
        if (FirebaseAvailable)
            OutsideServices.Analytics.SetUserProperty("sign_up_method", property);
    }

    public static void LogEventForLogin() => LogIfAvailable("login");
    public static void LogEventForSignUp(string name, string value) => LogIfAvailable("sign_up", (name, value));
    public static void LogEventForTutorialBegin() => LogIfAvailable("tutorial_begin");
    public static void LogEventForTutorialComplete() => LogIfAvailable("tutorial_complete");

    /// <param name="result">1 won, 5 a draw, lost otherwise.</param>
    public static void LogEventForBattleContent(int stageId, bool isEnemyRobot, int result)
    {
        if (TableTool.GetStageData(stageId) is not { } stage)
        {
            Repo.LogError("Can not get state data for firebase!");
            return;
        }

        // Only Sports and Story fill item_id. A draw against a robot in Sports sends "pvp", "bot"
        // and "draw". A stage type not listed here still sends its event, with its own name after
        // "Undefined-".
        var (type, item) = stage.StageType switch
        {
            StageType.Sports => ("pvp", isEnemyRobot ? "bot" : "user"),
            StageType.PastimePVP => ("practice", ""),
            StageType.PastimePVE => ("practice_pve", ""),
            StageType.Encounter => ("guerrilla", ""),
            StageType.Story => ("stage", stage.ScriptFile),
            StageType.Duel => ("vs_mode", ""),
            _ => ($"Undefined-{stage.StageType}", ""),
        };
        Log(
            "select_content",
            ("content_type", type),
            ("item_id", item),
            ("result", result switch { 1 => "win", 5 => "draw", _ => "lose" }));
    }

    public static void LogEventForLegion(int legionId, bool joinOrLeave) =>
        Log("group_join_leave", ("group_id", legionId), ("action", joinOrLeave ? "join" : "leave"));

    public static void LogEventForLevelUp(int oldLevel, int newLevel)
    {
        // An equal or lower level sends nothing: 5 to 6 is told, 6 to 6 is not.
        if (oldLevel < newLevel)
            Log("level_up", ("old_level", oldLevel), ("new_level", newLevel));
    }

    /// <summary>
    /// The new rank goes out as arena_id.
    /// </summary>
    public static void LogEventForRankChange(int oldRank, int newRank) => LogChange("arena_change", oldRank, newRank, newRank);

    public static void LogEventForCompScoreChange(int oldCompScore, int newCompScore) =>
        LogChange("league_point", oldCompScore, newCompScore, newCompScore - oldCompScore);

    public static void LogEventForRequestReview() => Log("review_click");

    /// <param name="changeValue">Negative for spending.</param>
    public static void LogEventForMoneyChange(int changeValue, int changeReason, bool goldOrDiamond)
    {
        if (changeValue != 0)
        {
            // The sign picks the event and also stays in the value: -30 gold goes out as
            // "spend_virtual_currency" with -30.
            Log(changeValue > 0 ? "get_virtual_currency" : "spend_virtual_currency",
                ("item_name", changeReason), ("virtual_currency_name", goldOrDiamond ? "gold" : "gem"), ("value", changeValue));
        }
    }

    public static void SetUserInfo(string userInfo) { }

    public static void OnBeforePostExceptionHandler(string reason) { }

    // Without an old or a new value there is no change to tell of.
    private static void LogChange(string name, int before, int now, int id)
    {
        // Zero counts as no value, so a first score, from 0 to 30, sends nothing.
        if (before != now && before > 0 && now > 0)
            Log(name, ("arena_id", id), ("action", before < now ? "up" : "down"));
    }

    private static void LogIfAvailable(string name, params (string, object)[] parameters)
    {
        if (FirebaseAvailable)
            Log(name, parameters);
    }

    private static void Log(string name, params (string, object)[] parameters) => OutsideServices.Analytics.LogEvent(name, parameters);
}
