using System.Text;
using Lua;

namespace Meridel;

/// <summary>Script errors as people read them.</summary>
[NoOverrides]
internal static class ScriptErrors
{
    private const string Prefix = "Lua-CSharp: "; // the interpreter signs its messages

    public static void Log(Exception error) => Repo.LogException((object)Describe(error));

    /// <summary>What happened, in which module and line, and who called: scripts first, then compiled code.</summary>
    public static string Describe(Exception error)
    {
        if (error is not LuaRuntimeException script)
            return error is LuaCompileException ? error.Message.TrimStart('@') : error.ToString();

        var text = new StringBuilder(script.Message);
        if (script.Message.StartsWith(Prefix, StringComparison.Ordinal))
            text.Remove(0, Prefix.Length);

        if (script.LuaTraceback is { } trace)
            text.Append('\n').Append(trace);

        if (script.InnerException is { } inner)
            text.Append('\n').Append(inner);

        return text.ToString();
    }

    public static string NameOf(LuaValue value) =>
        value.TryRead<ILuaUserData>(out var data) && data is ScriptObject wrapped ? wrapped.Target.GetType().Name : value.TypeToString();
}
