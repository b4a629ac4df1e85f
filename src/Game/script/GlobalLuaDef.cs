namespace Meridel;

/// <summary>Places where scripts leave callbacks for each other. Nothing compiled fills or calls them.</summary>
[NoOverrides]
public static class GlobalLuaDef
{
    public delegate void LuaAction(params object?[] args);

    public static LuaAction?
        Lua_OnBeforeBundleLoaded, Lua_OnAfterBundleLoaded, Lua_OnBeforeUILoaded, Lua_OnAfterUILoaded,
        Lua_OnBeforeObjInsLoaded, Lua_OnAfterObjInsLoaded, Lua_OnBeforeSceneLoaded, Lua_OnAfterSceneLoaded,
        Lua_FirstEnterGame, Lua_MainUpdate, Lua_DealNetMsg;
}
