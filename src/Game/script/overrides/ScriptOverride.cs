using System.Reflection;
using Lua;

namespace Meridel;

/// <summary>A Lua function that answers in place of a method. The slot of the method holds it.</summary>
[NoOverrides]
internal sealed class ScriptOverride(FieldInfo slot, string module, LuaFunction function)
{
    private static int warned;

    public string Key => slot.Name;

    /// <summary>The module that set it.</summary>
    public string Module => module;

    /// <summary>The next call runs the compiled method.</summary>
    public bool StandsBack { get; set; }

    public bool IsInForce => slot.GetValue(null) == this;

    public static ScriptOverride? In(FieldInfo slot) => (ScriptOverride?)slot.GetValue(null);

    public void Apply() => slot.SetValue(null, this);

    public void Clear()
    {
        if (IsInForce)
            slot.SetValue(null, null);
    }

    /// <summary>Asked by a method that finds its slot filled. When false, the compiled method runs.</summary>
    public static bool Answers(ScriptOverride? found)
    {
        if (found is null)
            return false; // cleared since the method looked

        if (!MainThread.IsCurrent)
        {
            if (Interlocked.Exchange(ref warned, 1) == 0)
                Repo.LogWarning($"{found.Key} ran as compiled: scripts cannot answer on other threads");

            return false;
        }

        var answers = !found.StandsBack;
        found.StandsBack = false;
        return answers;
    }

    /// <summary>Begins the call that answers.</summary>
    public static ScriptCall Begin(ScriptOverride found) => new(found.Function);

    private LuaFunction Function => function;
}
