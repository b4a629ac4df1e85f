/*
 * Turns the methods of one name, or the constructors of a class, into a single function for
 * scripts. Function puts each method through Open, which drops it, closes its generic types or
 * lets it pass, and gives what is left to Choose; Constructor goes to Choose directly. Choose
 * compiles a lone method at once and leaves several to ScriptOverloads, which asks
 * ArgumentsNeededBy and TakesRest here about its candidates. A generic method whose type the
 * script must name is used only when no ordinary method is left.
 */
using System.Reflection;
using System.Runtime.CompilerServices;
using Lua;
using Body = System.Func<Lua.LuaFunctionExecutionContext, System.Threading.CancellationToken, System.Threading.Tasks.ValueTask<int>>;

namespace Meridel;

/// <summary>Makes functions for scripts out of the methods and constructors of a class.</summary>
[NoOverrides]
internal static class ScriptMethod
{
    /// <summary>Null when scripts can call none of them.</summary>
    public static LuaFunction? Function(string name, MemberInfo[] members)
    {
        var methods = new List<MethodBase>();
        MethodInfo? withClass = null;
        foreach (var member in members)
        {
            if (member is not MethodInfo method || Open(method) is not { } open)
                continue;

            // Of these the last one found is kept; of ordinary methods with equal parameters the
            // first is.
            if (open.IsGenericMethodDefinition)
                withClass = open;
            else if (!IsHidden(open, methods))
                methods.Add(open);
        }

        return methods.Count > 0 ? new LuaFunction(name, Choose(name, methods))
            : withClass is not null ? new LuaFunction(name, ScriptGenerics.Method(withClass))
            : null;
    }

    /// <summary>Called with the class, then the arguments.</summary>
    public static LuaFunction Constructor(Type type)
    {
        // A class without public constructors gets overloads with no candidate, so calling it ends
        // in their error.
        var body = Choose(type.Name, [.. type.GetConstructors()]);
        // The class counts as an argument, so a count of 1 means that nothing else was given. A
        // struct then starts zeroed and no constructor runs; reflection lists none for a struct
        // that declares none.
        return new LuaFunction(type.Name, (context, cancel) =>
            type.IsValueType && context.ArgumentCount == 1
                ? new(context.Return(ScriptObject.Copy(RuntimeHelpers.GetUninitializedObject(type))))
                : body(context with { ArgumentCount = context.ArgumentCount - 1 }, cancel));
    }

    private static Body Choose(string name, List<MethodBase> methods) =>
        methods.Count == 1 ? ScriptBody.Compile(methods[0]) : new ScriptOverloads(name, methods).Call;

    // In a generic method every type stands for any value of Lua, unless it is bound to something: then the script names it.
    private static MethodInfo? Open(MethodInfo method)
    {
        if (method.DeclaringType == typeof(object) && method.Name == nameof(GetType))
            return null;

        if (method.IsGenericMethodDefinition)
        {
            var types = method.GetGenericArguments();
            // Such a method goes back still generic, before the checks below. With two or more
            // types it is dropped, even if only one of them is bound.
            if (Array.Exists(types, IsBound))
                return types.Length == 1 ? method : null;

            Array.Fill(types, typeof(LuaValue));
            method = method.MakeGenericMethod(types);
        }

        if (method.ReturnType.IsByRef || IsClosed(method.ReturnType))
            return null;

        foreach (var parameter in method.GetParameters())
        {
            if (IsClosed(parameter.ParameterType) && !IsSpanOfRest(parameter))
                return null;
        }

        return method;
    }

    private static bool IsBound(Type type) => type.GenericParameterAttributes != 0 || type.GetGenericParameterConstraints().Length > 0;

    /// <summary>
    /// A reference is judged by what it points at: ref int is open, ref Span&lt;int&gt; is closed.
    /// </summary>
    private static bool IsClosed(Type type) => type.IsPointer || type.IsByRefLike || type.IsByRef && IsClosed(type.GetElementType()!);

    private static bool IsSpanOfRest(ParameterInfo parameter) =>
        parameter.IsDefined(typeof(ParamCollectionAttribute))
            && parameter.ParameterType.GetGenericTypeDefinition() == typeof(ReadOnlySpan<>);

    public static bool TakesRest(ParameterInfo parameter) => parameter.IsDefined(typeof(ParamArrayAttribute)) || IsSpanOfRest(parameter);

    /// <summary>The object itself, and what is neither an out parameter nor optional.</summary>
    public static int ArgumentsNeededBy(MethodBase method)
    {
        // An instance method Move(int x, out int y, int z = 0) needs 2: the object and x.
        var needed = method.IsStatic || method.IsConstructor ? 0 : 1;
        foreach (var parameter in method.GetParameters())
        {
            if (!parameter.IsOut && !parameter.HasDefaultValue && !TakesRest(parameter)
                && parameter.ParameterType != typeof(LuaFunctionExecutionContext))
                needed++;
        }

        return needed;
    }

    // Reflection also gives the inherited method that a new one hides; the new one comes first.
    private static bool IsHidden(MethodInfo method, List<MethodBase> found)
    {
        foreach (var other in found)
        {
            // Return types do not count. Open has run before, so a generic Add<T>(T) is compared
            // here as Add(LuaValue).
            var mine = method.GetParameters();
            var its = other.GetParameters();
            var same = mine.Length == its.Length;
            for (var i = 0; same && i < mine.Length; i++)
                same = mine[i].ParameterType == its[i].ParameterType;

            if (same)
                return true;
        }

        return false;
    }
}
