using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using Lua;
using Body = System.Func<Lua.LuaFunctionExecutionContext, System.Threading.CancellationToken, System.Threading.Tasks.ValueTask<int>>;
using Context = Lua.LuaFunctionExecutionContext;

namespace Meridel;

/// <summary>
/// Makes functions for scripts out of methods. Each method gets a small compiled body that reads the
/// arguments from the interpreter's stack, calls it, and puts back the result and then what the
/// out and ref parameters hold.
/// </summary>
[NoOverrides]
internal static class ScriptMethod
{
    /// <summary>Null when scripts can call none of them.</summary>
    public static LuaFunction? Function(string name, MemberInfo[] members)
    {
        var methods = new List<MethodBase>();
        foreach (var member in members)
        {
            if (member is MethodInfo method && Open(method) is { } open && !IsHidden(open, methods))
                methods.Add(open);
        }

        return methods.Count == 0 ? null : new LuaFunction(name, Choose(name, methods));
    }

    /// <summary>Called with the class, then the arguments.</summary>
    public static LuaFunction Constructor(Type type)
    {
        var body = Choose(type.Name, [.. type.GetConstructors()]);
        return new LuaFunction(type.Name, (context, cancel) =>
            type.IsValueType && context.ArgumentCount == 1
                ? new(context.Return(ScriptObject.Copy(RuntimeHelpers.GetUninitializedObject(type))))
                : body(context with { ArgumentCount = context.ArgumentCount - 1 }, cancel));
    }

    private static Body Choose(string name, List<MethodBase> methods) =>
        methods.Count == 1 ? Compile(methods[0]) : new ScriptOverloads(name, methods).Call;

    // In a generic method every type stands for any value of Lua, unless it is bound to something.
    private static MethodInfo? Open(MethodInfo method)
    {
        if (method.DeclaringType == typeof(object) && method.Name == nameof(GetType))
            return null;

        if (method.IsGenericMethodDefinition)
        {
            var types = method.GetGenericArguments();
            foreach (var type in types)
            {
                if (type.GenericParameterAttributes != 0 || type.GetGenericParameterConstraints().Length > 0)
                    return null;
            }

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

    private static bool IsClosed(Type type) => type.IsPointer || type.IsByRefLike || type.IsByRef && IsClosed(type.GetElementType()!);

    private static bool IsSpanOfRest(ParameterInfo parameter) =>
        parameter.IsDefined(typeof(ParamCollectionAttribute)) && parameter.ParameterType.GetGenericTypeDefinition() == typeof(ReadOnlySpan<>);

    public static bool TakesRest(ParameterInfo parameter) => parameter.IsDefined(typeof(ParamArrayAttribute)) || IsSpanOfRest(parameter);

    // Reflection also gives the inherited method that a new one hides; the new one comes first.
    private static bool IsHidden(MethodInfo method, List<MethodBase> found)
    {
        foreach (var other in found)
        {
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

    public static void EmitCall(ILGenerator il, MethodInfo method, bool exact = false) =>
        il.Emit(method.IsVirtual && !exact && !method.DeclaringType!.IsValueType ? OpCodes.Callvirt : OpCodes.Call, method);

    /// <param name="method">What the body calls.</param>
    /// <param name="exact">Calls this very method, even when the object's class overrides it.</param>
    public static Body Compile(MethodBase method, bool exact = false)
    {
        var parameters = method.GetParameters();
        var defaults = new object?[parameters.Length]; // kept with the body, for optional parameters
        var dynamic = new DynamicMethod(method.Name, typeof(ValueTask<int>), [typeof(object[]), typeof(Context), typeof(CancellationToken)], typeof(ScriptMethod).Module, skipVisibility: true);
        var il = dynamic.GetILGenerator();
        var next = 0; // the argument to read
        if (!method.IsStatic && !method.IsConstructor)
        {
            EmitRead(il, nameof(Self), typeof(object), next++);
            il.Emit(method.DeclaringType!.IsValueType ? OpCodes.Unbox : OpCodes.Castclass, method.DeclaringType);
        }

        var results = new List<LocalBuilder>();
        for (var i = 0; i < parameters.Length; i++)
        {
            var parameter = parameters[i];
            var type = parameter.ParameterType;
            if (type == typeof(Context))
            {
                il.Emit(OpCodes.Ldarg_1); // a function of the host itself
            }
            else if (type.IsByRef)
            {
                var local = il.DeclareLocal(type.GetElementType()!);
                if (!parameter.IsOut)
                {
                    EmitRead(il, nameof(Argument), local.LocalType, next++);
                    il.Emit(OpCodes.Stloc, local);
                }

                if (!parameter.IsIn)
                    results.Add(local);

                il.Emit(OpCodes.Ldloca, local);
            }
            else if (TakesRest(parameter))
            {
                var element = type.GetElementType() ?? type.GetGenericArguments()[0];
                EmitRead(il, nameof(Rest), element, next);
                if (!type.IsArray)
                    il.Emit(OpCodes.Newobj, type.GetConstructor([element.MakeArrayType()])!);
            }
            else if (parameter.HasDefaultValue)
            {
                defaults[i] = parameter.DefaultValue is { } value && type.IsEnum ? Enum.ToObject(type, value) : parameter.DefaultValue;
                il.Emit(OpCodes.Ldarg_0);
                il.Emit(OpCodes.Ldc_I4, i);
                il.Emit(OpCodes.Ldelem_Ref);
                EmitRead(il, nameof(Optional), type, next++);
            }
            else
            {
                EmitRead(il, nameof(Argument), type, next++);
            }
        }

        if (method is ConstructorInfo constructor)
            il.Emit(OpCodes.Newobj, constructor);
        else
            EmitCall(il, (MethodInfo)method, exact);

        EmitReturn(il, method is MethodInfo info ? info.ReturnType : method.DeclaringType!, results);
        return dynamic.CreateDelegate<Body>(defaults);
    }

    private static void EmitRead(ILGenerator il, string reader, Type type, int argument)
    {
        il.Emit(OpCodes.Ldarg_1);
        il.Emit(OpCodes.Ldc_I4, argument);
        Emit(il, reader, type);
    }

    private static void EmitReturn(ILGenerator il, Type type, List<LocalBuilder> others)
    {
        if (others.Count > 0 && type != typeof(void))
        {
            var first = il.DeclareLocal(type);
            il.Emit(OpCodes.Stloc, first);
            others.Insert(0, first);
        }

        if (type == typeof(ValueTask<int>))
        {
            // Its results are on the interpreter's stack already.
        }
        else if (others.Count == 0)
        {
            il.Emit(OpCodes.Ldarg_1);
            Emit(il, type == typeof(void) ? nameof(Nothing) : nameof(Result), type);
        }
        else
        {
            for (var i = 0; i < others.Count; i++)
            {
                il.Emit(OpCodes.Ldloc, others[i]);
                il.Emit(OpCodes.Ldarg_1);
                il.Emit(OpCodes.Ldc_I4, i);
                Emit(il, nameof(ResultAt), others[i].LocalType);
            }

            il.Emit(OpCodes.Ldc_I4, others.Count);
            il.Emit(OpCodes.Newobj, typeof(ValueTask<int>).GetConstructor([typeof(int)])!);
        }

        il.Emit(OpCodes.Ret);
    }

    private static void Emit(ILGenerator il, string helper, Type type)
    {
        var method = typeof(ScriptMethod).GetMethod(helper, BindingFlags.NonPublic | BindingFlags.Static)!;
        il.Emit(OpCodes.Call, method.IsGenericMethodDefinition ? method.MakeGenericMethod(type) : method);
    }

    // What the compiled bodies call.

    private static object Self(Context context, int _) =>
        context.ArgumentCount > 0 && context.Arguments[0].TryRead<ILuaUserData>(out var data) && data is ScriptObject self
            ? self.Target
            : throw new LuaRuntimeException(context.State, $"'{FunctionOf(context)}' needs its object: call it with a colon");

    private static T Argument<T>(Context context, int index)
    {
        var value = index < context.ArgumentCount ? context.Arguments[index] : LuaValue.Nil;
        return ScriptValue.TryTo<T>(value, out var result) ? result
            : throw new LuaRuntimeException(context.State, $"'{FunctionOf(context)}' takes {typeof(T).Name}, not {ScriptErrors.NameOf(value)}");
    }

    private static T Optional<T>(object? unless, Context context, int index) =>
        index < context.ArgumentCount ? Argument<T>(context, index) : unless is null ? default! : (T)unless;

    private static T[] Rest<T>(Context context, int index)
    {
        // A whole array may stand for its elements.
        if (context.ArgumentCount == index + 1 && context.Arguments[index].TryRead<ILuaUserData>(out var data) && data is ScriptObject { Target: T[] whole })
            return whole;

        var rest = new T[Math.Max(0, context.ArgumentCount - index)];
        for (var i = 0; i < rest.Length; i++)
            rest[i] = Argument<T>(context, index + i);

        return rest;
    }

    private static string FunctionOf(Context context) => context.State.GetCurrentFrame().Function.Name;

    private static ValueTask<int> Nothing(Context context) => new(context.Return());

    private static ValueTask<int> Result<T>(T value, Context context) => new(context.Return(ScriptValue.From(value)));

    private static void ResultAt<T>(T value, Context context, int index) =>
        context.GetReturnBuffer(index + 1)[index] = ScriptValue.From(value);
}
