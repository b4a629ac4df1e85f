using System.Reflection;
using Lua;
using Body = System.Func<Lua.LuaFunctionExecutionContext, System.Threading.CancellationToken, System.Threading.Tasks.ValueTask<int>>;

namespace Meridel;

/// <summary>
/// Generic classes and methods, whose type the script names: "QuadTree[Agent]" is a class like any other, and a method
/// takes the class before its arguments.
/// </summary>
[NoOverrides]
internal static class ScriptGenerics
{
    public static LuaValue Class(Type open)
    {
        var metatable = new LuaTable
        {
            ["__index"] = new LuaFunction(open.Name, (context, _) =>
                new(context.Return(ScriptValue.FromObject(open.MakeGenericType(TypeIn(context.Arguments[1], open))))))
        };
        return new LuaValue((ILuaUserData)new ScriptObject(open, metatable));
    }

    public static Body Method(MethodInfo open)
    {
        var bodies = new Dictionary<Type, Body>();
        return (context, cancel) =>
        {
            var type = TypeIn(context.GetArgument(open.IsStatic ? 0 : 1), open);
            if (!bodies.TryGetValue(type, out var body))
                bodies[type] = body = ScriptBody.Compile(open.MakeGenericMethod(type));

            // The class goes out of the arguments: those behind the first begin with the object.
            var stack = context.State.Stack;
            var first = stack.Count - context.ArgumentCount;
            if (!open.IsStatic)
                stack.UnsafeGet(first + 1) = stack.UnsafeGet(first);

            return body(context with { ArgumentCount = context.ArgumentCount - 1 }, cancel);
        };
    }

    private static Type TypeIn(in LuaValue value, MemberInfo taker) =>
        ScriptObject.TargetOf(value) is Type type && ScriptTypes.IsOpen(type)
            ? type
            : throw new InvalidCastException($"'{taker.Name}' takes a class first, not {ScriptErrors.NameOf(value)}");
}
