namespace Meridel;

/// <summary>What a scene calls in the script that follows its load.</summary>
public static class ScriptFunctionName
{
    public const string Scene_OnLoadStart = "OnLoadStart";
    public const string Scene_OnLoadFinish = "OnLoadFinish";
}
