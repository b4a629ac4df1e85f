namespace Meridel;

/// <summary>The parameters that scripts set for compiled code, read once the game's data are in.</summary>
public static class GameCfg
{
    public static void Load()
    {
        GameParam.Load();
        HirelingParam.Load();
        FormulaParam.Load();
    }
}
