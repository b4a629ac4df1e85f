using System.Collections;
using Lua;

namespace Meridel;

/// <summary>Tells that the scripts are ready.</summary>
public delegate void OnLuaInitedHandle();

// The start of the scripts, and their reload once all data are there.
public sealed partial class LuaScript
{
    private const int ModulesPerFrame = 20;

    private static readonly List<string> luaNames = [];
    private static LuaScript? luaMain;
    private static float fStartTime;
    private static int loadedCount;

    public static event OnLuaInitedHandle? onLuaInit;

    /// <summary>True once "Main" has started.</summary>
    public static bool inited { get; private set; }

    /// <summary>Starts the scripts, after every module is in the store.</summary>
    public static IEnumerator Init()
    {
        if (Repo.IsInit)
            Repo.Log("Lua Init...");

        fStartTime = Clock.RealNow;
        yield return LuaReloadAll();
        if (luaMain is not null)
            complete();
    }

    /// <summary>Runs every module again, so that it sees the loaded data.</summary>
    public static void ReloadAll() => Game.Instance?.Run(LuaReloadAll());

    public static IEnumerator LuaReloadAll()
    {
        var screen = LuaLoadScreen.Current();
        loadedCount = 0;

        // Until its turn comes, a released script is loaded by the first call on it: messages that
        // arrive meanwhile are not lost.
        var scripts = new List<LuaScript>();
        foreach (var script in LuaCache.Values)
        {
            if (!script._loaded)
                continue;

            script.scriptEnv = null; // not released: what it registered elsewhere still answers
            script._loaded = false;
            script._waitsForReload = true;
            scripts.Add(script);
        }

        for (var i = 0; i < scripts.Count; i++)
        {
            if (scripts[i]._waitsForReload)
                TryLoad(scripts[i]);

            if (screen is not null && i % ModulesPerFrame == 0)
                yield return screen.ShowShare((float)i / scripts.Count);
        }

        traceFunc = null;
        if (screen is not null)
            yield return screen.ShowModulesDone();

        if (luaMain is null)
        {
            if (Repo.IsInit)
                Repo.Log("LuaReloadAll");

            Acquire("Repo");
            foreach (var name in luaNames)
            {
                Acquire(name);
                yield return null;
            }

            if (!StartMain())
            {
                TellStartFailed();
                yield break;
            }

            yield return null;
            inited = true;
        }

        for (var i = 0; i < LuaModules.All.Count; i++)
        {
            var name = LuaModules.All.GetAt(i).Key;
            if (!name.StartsWith("hotfix", StringComparison.Ordinal))
                continue;

            Acquire(name);
            yield return Wait.FrameEnd;
        }

        screen?.ShowAllDone();
    }

    // Without "Main" there is no game.
    internal static void TellStartFailed() => ResourceUpdateDialogBox.ShowDialogBoxOK(
        LanguageInternal.String(BuiltInText.FilesDamaged), LanguageInternal.String(BuiltInText.Quit), "PROMPT", App.Quit);

    private static bool StartMain()
    {
        if (Acquire("Main") is not { _hasRun: true } main)
            return false;

        if (main.getFunction("Startup") is { } startup)
        {
            try
            {
                var call = new ScriptCall(startup);
                call.Run();
                call.End();
            }
            catch (Exception e)
            {
                ScriptErrors.Log(e);
                return false;
            }
        }

        luaMain = main;
        return true;
    }

    /// <summary>Tells all who wait for the scripts that they are there.</summary>
    public static void complete()
    {
        if (Repo.IsInit)
            Repo.LogFormat("Lua Init {0} files use {1} sec", loadedCount, Clock.RealNow - fStartTime);

        onLuaInit?.Invoke();
    }

    /// <summary>Names modules to load before "Main": one for each line, of which the part after the last dot counts.</summary>
    public static void SaveUseLuaName(RawAsset? asset)
    {
        if (asset is null)
            return;

        foreach (var line in asset.Text.Split('\n'))
        {
            var name = line.TrimEnd('\r');
            name = name[(name.LastIndexOf('.') + 1)..];
            if (name.Length > 0 && !luaNames.Contains(name))
                luaNames.Add(name);
        }
    }

    // The interpreter's garbage is the runtime's matter, and module use is not recorded.
    public static void StepCollectGarbage() { }
    public static void ForceCollectGarbage() { }
    public static void recordLuaUse(string name) { }
    public static void SaveUseName(string name) { }
}
