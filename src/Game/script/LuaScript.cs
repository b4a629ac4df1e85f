using Lua;
using Lua.Runtime;

namespace Meridel;

/// <summary>
/// A module with an environment of its own: what it defines at top level is kept there, and what it
/// lacks it finds among the globals.
/// </summary>
[NoOverrides]
public sealed partial class LuaScript
{
    private static readonly Dictionary<string, (byte[] Text, Prototype Compiled)> Compiled = [];
    private static readonly OrderedDictionary<string, LuaScript> LuaCache = [];

    private readonly string scriptName;
    private LuaTable? scriptEnv;
    private bool _loaded;
    private bool _hasRun; // to its end
    private bool _waitsForReload; // released by a reload that has not come to it yet

    private LuaScript(string name)
    {
        scriptName = name;
        createScriptEnv();
    }

    public static LuaState luaEnv => LuaManager.luaEnv;
    public static LuaState luaState => LuaManager.luaEnv;

    public bool loaded => _loaded;

    /// <summary>The environment; null once the script is destroyed.</summary>
    public LuaTable? module => scriptEnv;

    public int GetGlobalRef() => 0;

    /// <summary>The shared script of that module, loaded; null when there is no such module.</summary>
    public static LuaScript? Acquire(string luaFile)
    {
        var script = TryLoad(Cached(luaFile));
        if (script is null)
            Repo.LogError($"Reload Lua module:{luaFile} not found");

        return script;
    }

    /// <summary>A script of that module for one owner, who hands it back to <see cref="Destroy"/>.</summary>
    public static LuaScript? Create(string luaFile)
    {
        var script = TryLoad(new LuaScript(luaFile.ToLowerInvariant()));
        if (script is null)
            Repo.LogError($"Lua module:{luaFile} not found");

        return script;
    }

    public static void Destroy(LuaScript? script) => script?.Release();

    public void Release()
    {
        LuaEnvironment.Release(scriptEnv);
        scriptEnv = null;
        _loaded = false;
        _waitsForReload = false;
    }

    /// <summary>Shared scripts stay loaded.</summary>
    public static void Release(LuaScript? script) { }

    public static void RemoveAll()
    {
        if (Repo.IsLoad)
            Repo.Log("Lua RemoveAll");

        foreach (var script in LuaCache.Values)
            script.Release();

        LuaCache.Clear();
        traceFunc = null;
        luaMain = null;
        ScriptOverrides.ClearAll();
    }

    private static LuaScript Cached(string luaFile)
    {
        var name = luaFile.ToLowerInvariant();
        if (!LuaCache.TryGetValue(name, out var script))
            LuaCache[name] = script = new LuaScript(name);

        return script;
    }

    // An error in a module is its own: it is logged, and whoever asks for the module gets what ran before it.
    private static LuaScript? TryLoad(LuaScript script)
    {
        try
        {
            return script.load();
        }
        catch (Exception e)
        {
            ScriptErrors.Log(e);
            return script;
        }
    }

    /// <summary>Runs the module in the environment, once. Null when there is no such module. Raises its errors.</summary>
    public LuaScript? load()
    {
        if (_loaded)
            return this;

        _loaded = true;
        _hasRun = false;
        _waitsForReload = false;
        createScriptEnv();
        if (!LuaModules.All.TryGetValue(scriptName, out var text))
            return null;

        var replaced = ScriptOverrides.SetBy(scriptName);
        RunChunk(Compile(scriptName, text), scriptEnv!);
        ScriptOverrides.Clear(replaced); // what the module no longer replaces
        _hasRun = true;
        loadedCount++;
        return this;
    }

    private void createScriptEnv()
    {
        if (scriptEnv is not null)
            return;

        scriptEnv = LuaEnvironment.New();
        scriptEnv["self"] = ScriptValue.From(this);
        scriptEnv["G"] = LuaManager.SharedEnv;
    }

    /// <summary>
    /// Runs a module in an environment that another owns. False when there is none or it raised an error, which is logged.
    /// </summary>
    internal static bool TryRun(string luaFile, LuaTable environment)
    {
        var name = luaFile.ToLowerInvariant();
        if (!LuaModules.All.TryGetValue(name, out var text))
        {
            Repo.LogError($"Lua module:{luaFile} not found");
            return false;
        }

        try
        {
            RunChunk(Compile(name, text), environment);
            return true;
        }
        catch (Exception e)
        {
            ScriptErrors.Log(e);
            return false;
        }
    }

    // Units and bullets have a script each: the module is compiled once for all of them.
    private static Prototype Compile(string name, byte[] text)
    {
        if (!Compiled.TryGetValue(name, out var known) || known.Text != text)
            Compiled[name] = known = (text, luaEnv.Load(text, "@" + name, "t").Proto);

        return known.Compiled;
    }

    private static void RunChunk(Prototype chunk, LuaTable environment)
    {
        var call = new ScriptCall(new LuaClosure(luaEnv, chunk, environment));
        call.Run();
        call.End();
    }
}
