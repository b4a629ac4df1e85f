/*
 * Makes delegates out of Lua functions, so that game code can call a script like any other
 * listener. Get first looks for a delegate already made for the function and type; otherwise it
 * binds the body compiled for that type to a ScriptDelegate holding the function. When called, the
 * body starts a ScriptCall with Begin, adds the arguments, runs it, takes the results and ends it.
 * The operators let scripts call delegates and write "field = field + listener".
 */
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using Lua;

namespace Meridel;

/// <summary>
/// A Lua function behind a delegate. The same function and type always give the same delegate, so that
/// a script can take off a listener that it has put on.
/// </summary>
[NoOverrides]
internal sealed class ScriptDelegate(LuaFunction function)
{
    /// <summary>
    /// A delegate refers back to its function, yet in this weak table that does not keep the
    /// function alive.
    /// </summary>
    private static readonly ConditionalWeakTable<LuaFunction, Dictionary<Type, Delegate>> Made = [];
    private static readonly Dictionary<Type, DynamicMethod> Bodies = [];

    public static Delegate Get(LuaFunction function, Type type)
    {
        var delegates = Made.GetOrCreateValue(function);
        if (!delegates.TryGetValue(type, out var made))
        {
            if (!Bodies.TryGetValue(type, out var body))
                Bodies[type] = body = Compile(type.GetMethod("Invoke")!);

            // Delegate.Remove compares target and method. A second ScriptDelegate for the same
            // function would be another target, and the listener would not be found.
            delegates[type] = made = body.CreateDelegate(type, new ScriptDelegate(function));
        }

        return made;
    }

    /// <summary>Delegates can be called, and others added to them and taken off.</summary>
    public static void AddOperators(LuaTable metatable, Type type)
    {
        metatable["__call"] = ScriptValue.FromObject(ScriptMethod.Function("Invoke", type.GetMember("Invoke")));
        // Combine and Remove change neither operand, so the script has to assign the result.
        metatable["__add"] = new LuaFunction("add", (context, _) =>
            new(context.Return(ScriptValue.FromObject(Delegate.Combine(Operand(context, 0, type), Operand(context, 1, type))))));
        metatable["__sub"] = new LuaFunction("subtract", (context, _) =>
            new(context.Return(ScriptValue.FromObject(Delegate.Remove(Operand(context, 0, type), Operand(context, 1, type))))));
    }

    /// <summary>An empty field is nil, which has no operators: so "nil + listener" and "nil - listener" are the function's.</summary>
    public static LuaTable OperatorsOfFunctions() => new()
    {
        ["__add"] = new LuaFunction("add", static (context, _) => new(context.Return(ListenerBesideNil(context)))),
        ["__sub"] = new LuaFunction("subtract", static (context, _) =>
        {
            // Called for its check alone: a listener taken from nothing leaves nil.
            ListenerBesideNil(context);
            return new(context.Return(LuaValue.Nil));
        }),
    };

    private static LuaValue ListenerBesideNil(LuaFunctionExecutionContext context) =>
        context.Arguments[0].Type == LuaValueType.Nil
            ? context.Arguments[1]
            : throw new LuaRuntimeException(context.State, "a function can only be added to a field of listeners, one at a time");

    private static Delegate? Operand(LuaFunctionExecutionContext context, int index, Type type) =>
        context.Arguments[index] is { Type: not LuaValueType.Nil } value
            ? (Delegate?)ScriptValue.ToObject(value, type)
                ?? throw new LuaRuntimeException(context.State, $"{ScriptErrors.NameOf(value)} is no {type.Name}")
            : null;

    // Add the arguments, run, hand back the results: the same for every type of delegate.
    private static DynamicMethod Compile(MethodInfo invoke)
    {
        // For "bool D(int a, ref int b, out int c)" the script gets a and b, and answers with
        // three results in this order: the bool, b, c.
        var parameters = invoke.GetParameters();
        var types = new Type[parameters.Length + 1];
        types[0] = typeof(ScriptDelegate);
        for (var i = 0; i < parameters.Length; i++)
            types[i + 1] = parameters[i].ParameterType;

        var method = new DynamicMethod("script", invoke.ReturnType, types, typeof(ScriptDelegate).Module, skipVisibility: true);
        var il = method.GetILGenerator();
        // ScriptCall is a struct, so its methods are called on the address of this local; on a
        // copy, the position that TryRun sets would be lost to TryResult.
        var call = il.DeclareLocal(typeof(ScriptCall));
        il.Emit(OpCodes.Ldarg_0);
        EmitOwn(il, nameof(Begin));
        il.Emit(OpCodes.Stloc, call);
        for (var i = 0; i < parameters.Length; i++)
        {
            if (parameters[i].IsOut)
                continue;

            var type = Value(types[i + 1]);
            il.Emit(OpCodes.Ldloca, call);
            il.Emit(OpCodes.Ldarg, i + 1);
            if (types[i + 1].IsByRef)
                il.Emit(OpCodes.Ldobj, type);

            if (ScriptMethod.TakesRest(parameters[i]))
                EmitCall(il, nameof(ScriptCall.AddEach), null);
            else
                EmitCall(il, nameof(ScriptCall.Add), type);
        }

        // TryRun logs the function's error instead of passing it on to the caller of the delegate;
        // the results are then false, 0 or null.
        il.Emit(OpCodes.Ldloca, call);
        EmitCall(il, nameof(ScriptCall.TryRun), null);
        if (invoke.ReturnType != typeof(void))
        {
            il.Emit(OpCodes.Ldloca, call);
            EmitCall(il, nameof(ScriptCall.TryResult), invoke.ReturnType);
        }

        for (var i = 0; i < parameters.Length; i++)
        {
            // A ref parameter is overwritten even when the script returns too little: it then
            // becomes false, 0 or null.
            if (!types[i + 1].IsByRef || parameters[i].IsIn)
                continue;

            il.Emit(OpCodes.Ldarg, i + 1);
            il.Emit(OpCodes.Ldloca, call);
            EmitCall(il, nameof(ScriptCall.TryResult), Value(types[i + 1]));
            il.Emit(OpCodes.Stobj, Value(types[i + 1]));
        }

        // This has to come last, as the results are read from the part of the Lua stack that End
        // cuts off.
        il.Emit(OpCodes.Ldloca, call);
        EmitCall(il, nameof(ScriptCall.End), null);
        il.Emit(OpCodes.Ret);
        return method;
    }

    private static Type Value(Type type) => type.IsByRef ? type.GetElementType()! : type;

    private static void EmitOwn(ILGenerator il, string name) =>
        il.Emit(OpCodes.Call, typeof(ScriptDelegate).GetMethod(name, BindingFlags.NonPublic | BindingFlags.Instance)!);

    /// <summary>
    /// Looks for public methods by name alone, so the methods of ScriptCall named here must have no
    /// overloads.
    /// </summary>
    private static void EmitCall(ILGenerator il, string name, Type? type)
    {
        var method = typeof(ScriptCall).GetMethod(name)!;
        il.Emit(OpCodes.Call, type is null ? method : method.MakeGenericMethod(type));
    }

    /// <summary>
    /// The constructor notes the height of the Lua stack, so this must run before the first Add.
    /// </summary>
    private ScriptCall Begin() => new(function);
}
