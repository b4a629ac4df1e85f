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

        Current = _stack.Count > 1 ? ScriptValue.ToObject(_stack[1], typeof(object)) : null;
        return thread.CanResume;
    }

    public void Reset() => throw new NotSupportedException();
}
