/*
 * Passes a text id or a finished string to the Lua function ShowTipsOne; the script is acquired at
 * the first call and kept.
 */
namespace Meridel;

/// <summary>Shows the player one line that fades.</summary>
public static class TipsType
{
    private static LuaScript? _script;

    public static void ShowTipsOne(int nTextID) => Script?.Action(nameof(ShowTipsOne), nTextID);

    public static void ShowTipsOne(string info) => Script?.Action(nameof(ShowTipsOne), info);

    private static LuaScript? Script => _script ??= LuaScript.Acquire("Game.UI.TipsType");
}
