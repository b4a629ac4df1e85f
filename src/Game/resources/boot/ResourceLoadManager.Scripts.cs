using System.Collections;

namespace Meridel;

// Scripts and tables. Both arrive enciphered.
public sealed partial class ResourceLoadManager
{
    private const float ScriptsRead = 0.7f; // of the extraction screen's bar; the rest is for running them

    private bool _haveReadLua;

    /// <summary>False lets the next load read the scripts again.</summary>
    public static bool LuaLoaded { get; set; }

    /// <summary>The text of every module by its name in lower case, such as "game.room.lgroom".</summary>
    public OrderedDictionary<string, byte[]> LuaModuleList => LuaModules.All;

    internal byte[]? GetLuaModule(string moduleName) => LuaModuleList.GetValueOrDefault(moduleName.ToLowerInvariant());

    public void AddLuaModule(string moduleName, byte[] moduleContent)
    {
        if (!LuaModuleList.TryAdd(moduleName, WithoutMark(moduleContent)))
            Repo.LogErrorFormat("Duplicate lua asset, {0}", moduleName);
    }

    /// <summary>Reads all modules and starts them. The old ones stay until the new ones are there.</summary>
    internal IEnumerator LoadLua()
    {
        if (Repo.IsInit)
            Repo.Log("LoadLua...");

        if (LuaLoaded)
            yield break;

        var start = Clock.RealNow;
        var modules = new List<(string Name, byte[] Text)>();
        yield return SetProgressAndWait(6.5f);
        yield return StartPack.Lua.Read<RawAsset>(Take, every: 20, ShareOfScripts());

        _haveReadLua = modules.Count > 0;
        if (!_haveReadLua)
            yield break;

        LuaModuleList.Clear();
        foreach (var (name, text) in modules)
            AddLuaModule(name, text);

        if (Repo.IsInit)
            Repo.LogFormat("Load Lua use {0} sec", Clock.RealNow - start);

        yield return LuaScript.Init();
        LuaLoaded = LuaScript.inited;

        bool Take(string name, RawAsset module)
        {
            if (Decipher(module) is not { } text)
                return false;

            modules.Add((name, text));
            return true;
        }
    }

    private IEnumerator LoadExcel()
    {
        var isThere = false;
        yield return SetProgressAndWait(55);
        yield return StartPack.Excel.Read<RawAsset>(Load, every: 10, share => SetProgressAndWait(42 * share + 56));

        if (isThere)
            TableTool.OnAfterLoadTableData();

        bool Load(string name, RawAsset table)
        {
            isThere = true;
            if (Decipher(table) is not { } text)
                return false;

            DataTableManager.Instance.LoadTable(name, text);
            return true;
        }
    }

    private static byte[]? Decipher(RawAsset asset) => LuaCrypto.Decrypt(asset.Bytes);

    private static byte[] WithoutMark(byte[] text) =>
        text.AsSpan().StartsWith(TableText.ByteOrderMark) ? text[TableText.ByteOrderMark.Length..] : text;
}
