using System.Diagnostics;
using Lua;
using Lua.Runtime;

namespace Meridel;

/// <summary>
/// One call of a Lua function: add the arguments, run it, take the results in order, end it.
/// Delegates and replaced methods use it from generated code.
/// </summary>
[NoOverrides]
internal struct ScriptCall
{
    // Of calls within calls. A replacement that calls its own method would take seconds to unwind from the stack's end.
    private const int MostDepth = 100;

    private static int _depth;

    private readonly LuaFunction _function;
    private readonly LuaStack _stack;
    private readonly int _bottom;
    private int _next, _end;

    public ScriptCall(LuaFunction function)
    {
        Debug.Assert(MainThread.IsCurrent, "The interpreter belongs to the main thread");
        _function = function;
        _stack = LuaManager.luaEnv.Stack;
        _bottom = _stack.Count;
    }

    public readonly void Add<T>(T value) => _stack.Push(ScriptValue.From(value));

    public readonly ScriptCall With<T>(T value)
    {
        Add(value);
        return this;
    }

    public readonly void AddEach(object?[]? values)
    {
        foreach (var value in values ?? [])
            Add(value);
    }

    /// <summary>Raises what the function raises.</summary>
    public void Run()
    {
        try
        {
            if (++_depth > MostDepth)
                throw new InvalidOperationException($"{ScriptErrors.PlaceOf(_function)}: scripts and game call each other without end");

            var run = LuaManager.luaEnv.RunAsync(_function, _stack.Count - _bottom);
            if (!run.IsCompleted)
                throw new InvalidOperationException("a function that the game calls cannot wait");

            _next = _bottom;
            _end = _bottom + run.GetAwaiter().GetResult();
        }
        catch
        {
            End(); // the interpreter leaves the stack as it was when the error came
            throw;
        }
        finally
        {
            _depth--;
        }
    }

    /// <summary>The next result. A missing one is false, 0 or null.</summary>
    public T Result<T>()
    {
        var value = _next < _end ? _stack[_next++] : LuaValue.Nil;
        if (ScriptValue.TryTo<T>(value, out var result) || value.Type == LuaValueType.Nil)
            return result;

        End();
        _end = _next; // the other results are gone, too
        throw new InvalidCastException(
            $"{ScriptErrors.PlaceOf(_function)}: this function answered {ScriptErrors.NameOf(value)} in place of {typeof(T).Name}");
    }

    /// <summary>The next result. One that does not fit is logged and counts as missing.</summary>
    public T? TryResult<T>()
    {
        try
        {
            return Result<T>();
        }
        catch (InvalidCastException e)
        {
            ScriptErrors.Log(e);
            return default;
        }
    }

    public readonly void End() => _stack.PopUntil(_bottom);

    /// <summary>An error is logged and ends this call alone, which then has no results.</summary>
    public void TryRun()
    {
        try
        {
            Run();
        }
        catch (Exception e)
        {
            ScriptErrors.Log(e, _function);
        }
    }

    /// <summary>Runs the function for its effect alone.</summary>
    public void Finish()
    {
        TryRun();
        End();
    }

    /// <summary>Runs the function for its first result alone.</summary>
    public T? Answer<T>()
    {
        TryRun();
        var answer = TryResult<T>();
        End();
        return answer;
    }
}
