/*
 * Keeps, for each event name, a list of registrations made of a module's environment and a
 * function name, and calls them in the order they were added. Firing steps through the live list
 * rather than a copy, so each firing records its position in a shared list of walks, which Remove
 * corrects whenever an entry goes. Entries of released environments are dropped when their event
 * is next registered or fired.
 */
using Lua;

namespace Meridel;

/// <summary>Named events between script modules.</summary>
[NoOverrides]
public static class LuaEventManager
{
    /// <summary>
    /// A name is present only while its list has entries: Remove drops the key with the last one.
    /// </summary>
    private static readonly Dictionary<string, List<CallbackInfo>> dictEvent2Fuction = [];
    /// <summary>
    /// Several can be active at once, since a callback may fire further events, even the same one.
    /// </summary>
    private static readonly List<Walk> _walks = [];

    public delegate void EventCallback(params object?[] eventParams);

    /// <summary>A registration. The function is looked up at every call, since a module may define it anew.</summary>
    public sealed record CallbackInfo(LuaTable luaEnv, string functionName)
    {
        /// <summary>
        /// Null when the environment has no such function now; a firing then skips the entry but
        /// keeps it.
        /// </summary>
        public EventCallback? callback => LuaEnvironment.FunctionIn(luaEnv, functionName) is { } function
            ? (EventCallback)ScriptDelegate.Get(function, typeof(EventCallback))
            : null;
    }

    // Where a firing stands in its list. Callbacks take entries away and fire events themselves.
    private sealed class Walk(List<CallbackInfo> entries)
    {
        public readonly List<CallbackInfo> Entries = entries;
        public int Next;
    }

    public static void RegisterLuaEvent(string eventName, LuaTable luaEnv, string functionName)
    {
        // Comes before the lookup, because it may remove the whole list from the dictionary.
        DropReleased(eventName);
        var entry = new CallbackInfo(luaEnv, functionName);
        // Records compare by their values, so the same environment with the same function name is
        // a duplicate.
        if (dictEvent2Fuction.TryGetValue(eventName, out var entries) && entries.Contains(entry))
            Complain($"重复注册了 eventName:{eventName},functionName:{functionName}的lua回调事件");
        else if (entry.callback is not null)
            (entries ?? (dictEvent2Fuction[eventName] = [])).Add(entry);
    }

    public static void UnRegisterLuaEvent(string eventName, LuaTable luaEnv, string functionName)
    {
        // For an unknown registration IndexOf gives -1, which Remove ignores.
        if (dictEvent2Fuction.TryGetValue(eventName, out var entries))
            Remove(eventName, entries, entries.IndexOf(new CallbackInfo(luaEnv, functionName)));
        else
            Complain($"未找到反注册事件 eventName:{eventName},functionName:{functionName}");
    }

    public static void FireLuaEvent(string eventName, params object?[] eventParams)
    {
        if (!dictEvent2Fuction.TryGetValue(eventName, out var entries))
        {
            Complain($"未找到想要触发的事件 eventName:{eventName}");
            return;
        }

        var walk = new Walk(entries);
        _walks.Add(walk);
        // The count is read anew at each step, so an entry that a callback adds to this list is
        // still called in the same firing.
        while (walk.Next < entries.Count)
        {
            // Next moves on before the call. If the first of three entries removes itself, Remove
            // sets Next from 1 back to 0, where the second entry now stands, and none is skipped.
            var entry = entries[walk.Next++];
            if (LuaEnvironment.IsReleased(entry.luaEnv))
                Remove(eventName, entries, walk.Next - 1);
            else
                entry.callback?.Invoke(eventParams);
        }

        _walks.Remove(walk);
    }

    // Scripts of units come and go by thousands, and their event may never fire.
    private static void DropReleased(string eventName)
    {
        if (!dictEvent2Fuction.TryGetValue(eventName, out var entries))
            return;

        // Goes backwards, so that a removal shifts only entries already checked.
        for (var i = entries.Count - 1; i >= 0; i--)
        {
            if (LuaEnvironment.IsReleased(entries[i].luaEnv))
                Remove(eventName, entries, i);
        }
    }

    private static void Remove(string eventName, List<CallbackInfo> entries, int index)
    {
        if (index < 0)
            return;

        entries.RemoveAt(index);
        foreach (var walk in _walks)
        {
            // Only entries before Next shift a walk; one removed at Next or later has not been
            // reached yet.
            if (walk.Entries == entries && index < walk.Next)
                walk.Next--;
        }

        if (entries.Count == 0)
            dictEvent2Fuction.Remove(eventName);
    }

    private static void Complain(string text) => EngineLog.Write(LogKind.Error, text);
}
