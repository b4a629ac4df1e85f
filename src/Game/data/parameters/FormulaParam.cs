/*
 * Holds formula constants as static fields, which Load fills from a script module by matching
 * names. Until Load has run, the numbers are 0 and the list is empty. Failed reads are logged
 * through HirelingParam.
 */
namespace Meridel;

/// <summary>The constants of the attribute and damage formulas, from the module "Game.Config.Formula".</summary>
public static class FormulaParam
{
    public static float C1, C2, C3, C4, C5, C6, C7, C8, C9, C10, C11, C12, C13;
    public static float C14, C15, C16, C17, C18, C19, C20, C21, C22, C23, C24, C25;
    public static readonly List<float> C26 = [];

    public static void Load()
    {
        // Without the module the method ends here, and the constants keep what they had.
        if (LuaScript.Acquire("Game.Config.Formula") is not { } script)
            return;

        Read("C1", out C1);
        Read("C2", out C2);
        Read("C3", out C3);
        Read("C4", out C4);
        Read("C5", out C5);
        Read("C6", out C6);
        Read("C7", out C7);
        Read("C8", out C8);
        Read("C9", out C9);
        Read("C10", out C10);
        Read("C11", out C11);
        Read("C12", out C12);
        Read("C13", out C13);
        Read("C14", out C14);
        Read("C15", out C15);
        Read("C16", out C16);
        Read("C17", out C17);
        Read("C18", out C18);
        Read("C19", out C19);
        Read("C20", out C20);
        Read("C21", out C21);
        Read("C22", out C22);
        Read("C23", out C23);
        Read("C24", out C24);
        Read("C25", out C25);
        // The list is handed over to be filled, so code that holds C26 keeps the same list.
        IsGetSucccess("C26", script.Get("C26", C26));
        LuaScript.Release(script);

        // A constant that cannot be read becomes 0, even if an earlier Load had set it, and its
        // name is logged.
        void Read(string name, out float constant) => IsGetSucccess(name, script.Get(name, out constant, 0));
    }

    /// <summary>Logs the name of a constant that could not be read.</summary>
    public static void IsGetSucccess(string strName, bool bState) => HirelingParam.IsGetSucccess(strName, bState);
}
