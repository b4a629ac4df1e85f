namespace Meridel;

/// <summary>Scripts that follow the load of a scene.</summary>
public static class ScriptFileName
{
    public const string LoadBattleScene = "Game.UI.LoadBattleScene";
}
