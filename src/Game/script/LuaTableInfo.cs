using Lua;

namespace Meridel;

/// <summary>Tables that scripts keep with a component.</summary>
[NoOverrides]
public sealed class LuaTableInfo
{
    /// <summary>The key of the table with extended attributes.</summary>
    public const string XML_EX_ATTR_TAB = "LUA_ATTR_EX";

    private readonly Dictionary<string, object> luaObjectDict = [];

    public object? GetLuaTable(string key) => luaObjectDict.GetValueOrDefault(key);

    /// <summary>False when the key is taken: the first table stays.</summary>
    public bool SetLuaTable(string key, object table)
    {
        if (luaObjectDict.TryAdd(key, table))
            return true;

        EngineLog.Write(LogKind.Error, $"set same key to luaTable, key : {key}");
        return false;
    }

    public void SetXMLExTable(object table)
    {
        if (table is LuaTable)
            SetLuaTable(XML_EX_ATTR_TAB, table);
        else
            EngineLog.Write(LogKind.Error, "设置Lua数据表拓展属性时出错，类型不是LuaTable");
    }

    public void GetXMLExAttr<TKey, TValue>(TKey key, out TValue? value)
    {
        value = default;
        if (GetLuaTable(XML_EX_ATTR_TAB) is LuaTable attributes)
            ScriptValue.TryTo(attributes[ScriptValue.From(key)], out value);
    }
}
