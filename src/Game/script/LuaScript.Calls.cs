using Lua;

namespace Meridel;

// Calls of a module's functions and reads of its values. A missing function is no error: a module
// defines only what it needs. An error in one is logged and ends that call alone.
public sealed partial class LuaScript
{
    public LuaFunction? getFunction(string funcName) =>
        getValue(funcName) is { Type: LuaValueType.Function } value ? value.Read<LuaFunction>() : null;

    public object? getObject(string objName) => ScriptValue.ToObject(getValue(objName), typeof(object));

    public void Action(string name) => Start(name)?.Finish();

    public void Action<T1>(string name, T1 param1) =>
        Start(name)?.With(param1).Finish();

    public void Action<T1, T2>(string name, T1 param1, T2 param2) =>
        Start(name)?.With(param1).With(param2).Finish();

    public void Action<T1, T2, T3>(string name, T1 param1, T2 param2, T3 param3) =>
        Start(name)?.With(param1).With(param2).With(param3).Finish();

    public void Action<T1, T2, T3, T4>(string name, T1 param1, T2 param2, T3 param3, T4 param4) =>
        Start(name)?.With(param1).With(param2).With(param3).With(param4).Finish();

    public void Action<T1, T2, T3, T4, T5>(string name, T1 param1, T2 param2, T3 param3, T4 param4, T5 param5) =>
        Start(name)?.With(param1).With(param2).With(param3).With(param4).With(param5).Finish();

    public void Action<T1, T2, T3, T4, T5, T6>(string name, T1 param1, T2 param2, T3 param3, T4 param4, T5 param5, T6 param6) =>
        Start(name)?.With(param1).With(param2).With(param3).With(param4).With(param5).With(param6).Finish();

    /// <summary>Passes each element as an argument of its own.</summary>
    public void Call(string name, params object?[] args)
    {
        if (getFunction(name) is not { } function)
            return;

        var call = new ScriptCall(function);
        call.AddEach(args);
        call.Finish();
    }

    /// <summary>What the function at the dotted path answers, or null.</summary>
    public string? Get(string funcName, int msgId) => Ask<string>(funcName, msgId);

    /// <summary>False also when there is no such function.</summary>
    public bool GetBool(string name, int arg) => Ask<bool>(name, arg);

    public bool Get(string name, out float arg, float defValue) => Read(name, out arg, defValue);

    public bool Get(string name, out int arg, int defValue) => Read(name, out arg, defValue);

    /// <summary>A value that is not set counts as read, and gives the default.</summary>
    public bool Get(string name, out string? arg, string? defValue)
    {
        if (TryFollow(name, out var value) && value.Type == LuaValueType.Nil)
        {
            arg = defValue;
            return true;
        }

        return Read(name, out arg, defValue);
    }

    /// <summary>Adds the elements of the table at the path.</summary>
    public bool Get<T>(string key, ICollection<T> value)
    {
        if (!TryFollow(key, out var found) || !found.TryRead<LuaTable>(out var table))
            return false;

        for (int i = 1, length = table.ArrayLength; i <= length; i++)
        {
            if (!ScriptValue.TryTo<T>(table[i], out var item))
                return false;

            value.Add(item);
        }

        return true;
    }

    private ScriptCall? Start(string name) => getFunction(name) is { } function ? new ScriptCall(function) : null;

    private T? Ask<T>(string path, int argument) =>
        TryFollow(path, out var value) && value.TryRead<LuaFunction>(out var function)
            ? new ScriptCall(function).With(argument).Answer<T>()
            : default;

    private bool Read<T>(string path, out T arg, T defValue)
    {
        if (TryFollow(path, out var value) && value.Type != LuaValueType.Nil && ScriptValue.TryTo(value, out arg))
            return true;

        arg = defValue;
        return false;
    }

    // False when a step on the way is missing.
    private bool TryFollow(string path, out LuaValue value)
    {
        var names = path.Split('.');
        value = getValue(names[0]);
        for (var i = 1; i < names.Length; i++)
        {
            if (value.Type is not (LuaValueType.Table or LuaValueType.UserData))
                return false;

            try
            {
                value = LuaEnvironment.Field(value, names[i]);
            }
            catch (LuaRuntimeException)
            {
                return false; // an object without such a member
            }
        }

        return scriptEnv is not null;
    }

    private LuaValue getValue(string name)
    {
        if (_waitsForReload)
            TryLoad(this);

        return scriptEnv is null ? LuaValue.Nil : LuaEnvironment.ValueIn(scriptEnv, name);
    }
}
