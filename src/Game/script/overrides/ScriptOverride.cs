using System.Reflection;
using System.Runtime.CompilerServices;
using Lua;

namespace Meridel;

/// <summary>
/// A Lua function that answers in place of a method. The slot of the method holds it. A class that inherits the
/// method can have a function of its own: then the slot holds a chain, and the first that fits the object answers.
/// </summary>
/// <param name="heir">The class whose objects alone it answers for; null: for all that come to the method.</param>
[NoOverrides]
internal sealed class ScriptOverride(FieldInfo slot, Type? heir, string module, LuaFunction function)
{
    private static int _warned;

    private ScriptOverride? _next;

    public FieldInfo Slot => slot;
    public Type? Heir => heir;

    /// <summary>The module that set it.</summary>
    public string Module => module;

    /// <summary>The next call runs the compiled method. Asked of the first in the chain.</summary>
    public bool StandsBack { get; set; }

    private LuaFunction Function => function;

    public static ScriptOverride? In(FieldInfo slot) => (ScriptOverride?)slot.GetValue(null);

    public void Apply()
    {
        // Derived classes go before their bases.
        ScriptOverride? last = null;
        var next = In(slot);
        while (next?.Heir is { } other && !other.IsAssignableFrom(heir))
            (last, next) = (next, next._next);

        _next = next;
        PutBehind(last, this);
    }

    public void Clear()
    {
        ScriptOverride? last = null;
        var found = In(slot);
        while (found is not null && found != this)
            (last, found) = (found, found._next);

        if (found is not null)
            PutBehind(last, _next);
    }

    private void PutBehind(ScriptOverride? last, ScriptOverride? next)
    {
        if (last is null)
            slot.SetValue(null, next);
        else
            last._next = next;
    }

    /// <summary>Asked by a method that finds its slot filled. When false, the compiled method runs.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static bool Answers(ScriptOverride? first, object? self)
    {
        if (first is null)
            return false; // cleared since the method looked

        if (!MainThread.IsCurrent)
        {
            if (Interlocked.Exchange(ref _warned, 1) == 0)
                Repo.LogWarning($"{first.Slot.Name} ran as compiled: scripts cannot answer on other threads");

            return false;
        }

        var answers = !first.StandsBack && first.For(self) is not null;
        first.StandsBack = false;
        return answers;
    }

    /// <summary>Begins the call that answers.</summary>
    public static ScriptCall Begin(ScriptOverride first, object? self) => new(first.For(self)!.Function);

    private ScriptOverride? For(object? self)
    {
        var found = this;
        while (found?.Heir is { } only && !only.IsInstanceOfType(self))
            found = found._next;

        return found;
    }
}
