using System.Collections;
using Lua;
using Lua.Runtime;

namespace Meridel;

/// <summary>A Lua coroutine as a routine of the engine: what it yields is what the routine waits for.</summary>
[NoOverrides]
internal sealed class ScriptRoutine(LuaState thread) : IEnumerator
{
    private readonly LuaStack _stack = new(8);

    public ScriptRoutine(LuaFunction function) : this(LuaManager.luaEnv.CreateCoroutine(function)) { }

    public object? Current { get; private set; }

    public bool MoveNext()
    {
        if (!thread.CanResume)
            return false;

        _stack.Clear();
        var resumed = thread.ResumeAsync(_stack);
        if (!resumed.IsCompleted)
            throw new InvalidOperationException("a routine waits by yielding");

        // Coroutines made by scripts answer false and the message in place of raising it.
        if (resumed.GetAwaiter().GetResult() > 0 && !_stack[0].ToBoolean())
            throw new InvalidOperationException($"{_stack[1]}\n{LuaScript.TraceOf(thread)}");

        var yielded = _stack.Count > 1 ? _stack[1] : LuaValue.Nil;
        var runsInPlace = yielded.Type is LuaValueType.Thread or LuaValueType.Function;
        Current = ScriptValue.ToObject(yielded, runsInPlace ? typeof(IEnumerator) : typeof(object));
        return thread.CanResume;
    }

    public void Reset() => throw new NotSupportedException();
}
