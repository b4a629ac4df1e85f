/*
 * Builds, with reflection and emitted IL, one delegate per host method through which the
 * interpreter calls it. Compile walks the parameters once, emitting for each the code that leaves
 * exactly one value on the evaluation stack, then the call, then the copying back of lists, and
 * last the return. The small helpers at the end run inside the emitted code at call time, while
 * the Emit methods and DefaultOf run only during compilation. Emitted code sees three arguments: 0
 * is the array of defaults bound to the delegate, 1 the context, 2 the cancellation token.
 */
using System.Collections;
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using Lua;
using Body = System.Func<Lua.LuaFunctionExecutionContext, System.Threading.CancellationToken, System.Threading.Tasks.ValueTask<int>>;
using Context = Lua.LuaFunctionExecutionContext;

namespace Meridel;

/// <summary>
/// Compiles what runs when a script calls a method: it reads the arguments from the interpreter's
/// stack, calls the method, and puts back the result and then what the out and ref parameters hold.
/// </summary>
[NoOverrides]
internal static class ScriptBody
{
    /// <param name="method">What the body calls.</param>
    /// <param name="exact">Calls this very method, even when the object's class overrides it.</param>
    public static Body Compile(MethodBase method, bool exact = false)
    {
        var parameters = method.GetParameters();
        var defaults = new object?[parameters.Length]; // kept with the body, for optional parameters
        // A constructor's own name is ".ctor", so error messages get the class name instead.
        var name = method.IsConstructor ? method.DeclaringType!.Name : method.Name;
        var made = ScriptIl.NewMethod(name, typeof(ValueTask<int>), typeof(object[]), typeof(Context), typeof(CancellationToken));
        var il = made.GetILGenerator();
        il.DeclareLocal(typeof(LuaValue).MakeByRefType()); // local 0: the first argument
        // The helpers take the context by reference, so its address is loaded here and wherever
        // else one of them needs it.
        il.Emit(OpCodes.Ldarga_S, (byte)1);
        il.Emit(OpCodes.Ldc_I4, ScriptMethod.ArgumentsNeededBy(method));
        il.EmitHelper(typeof(ScriptBody), nameof(Arguments));
        il.Emit(OpCodes.Stloc_0);
        var next = 0; // the argument to read
        // The object takes the script's first argument, so an instance method reads its parameters
        // from argument 1 on, and a static method or constructor from 0.
        if (!method.IsStatic && !method.IsConstructor)
        {
            il.Emit(OpCodes.Ldloc_0);
            il.Emit(OpCodes.Ldstr, name);
            il.EmitHelper(typeof(ScriptBody), nameof(Self));
            il.EmitOwner(method.DeclaringType!);
            next++;
        }

        var results = new List<LocalBuilder>();
        var lists = new List<(LocalBuilder Given, LocalBuilder List)>();
        for (var i = 0; i < parameters.Length; i++)
        {
            var parameter = parameters[i];
            var type = parameter.ParameterType;
            // Handed on as it is; it uses up no argument of the script, so next stays.
            if (type == typeof(Context))
            {
                il.Emit(OpCodes.Ldarg_1); // a function of the host itself
            }
            else if (type.IsByRef)
            {
                // An out parameter is not read and uses up no argument, a ref parameter is read
                // and returned, an in parameter is only read. For static bool F(int a, out int b,
                // ref int c) the script passes a and c as arguments 0 and 1 and gets back the
                // result, b and c.
                var local = il.DeclareLocal(type.GetElementType()!);
                if (!parameter.IsOut)
                {
                    EmitArgument(il, local.LocalType, next++, name);
                    il.Emit(OpCodes.Stloc, local);
                }

                if (!parameter.IsIn)
                    results.Add(local);

                il.Emit(OpCodes.Ldloca, local);
            }
            else if (ScriptMethod.TakesRest(parameter))
            {
                EmitRest(il, type, next, name);
            }
            else if (parameter.HasDefaultValue)
            {
                // Stored under the parameter's index, not the argument's: the two differ as soon
                // as there is an object or an out parameter before it.
                defaults[i] = DefaultOf(parameter);
                EmitOptional(il, type, next++, i, name);
            }
            else if (type.IsArray || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            {
                lists.Add(EmitList(il, type, next++, name));
            }
            else
            {
                EmitArgument(il, type, next++, name);
            }
        }

        if (method is ConstructorInfo constructor)
            il.Emit(OpCodes.Newobj, constructor);
        else
            il.EmitMethod((MethodInfo)method, exact);

        // Runs after the call, whose result, if any, stays below on the evaluation stack, as
        // FillBack leaves nothing there. When the method throws, the tables keep their old
        // contents.
        foreach (var (given, list) in lists)
        {
            il.Emit(OpCodes.Ldloc, given);
            il.Emit(OpCodes.Ldloc, list);
            il.EmitHelper(typeof(ScriptBody), nameof(FillBack));
        }

        EmitReturn(il, method is MethodInfo info ? info.ReturnType : method.DeclaringType!, results);
        // The array becomes argument 0 of the emitted code, shared by all calls of this body.
        return made.CreateDelegate<Body>(defaults);
    }

    /// <summary>
    /// Leaves the converted argument on the evaluation stack. Its address is local 0 plus the
    /// argument's index times the size of a LuaValue, so the slot must exist: Arguments has to fill
    /// it first.
    /// </summary>
    private static void EmitArgument(ILGenerator il, Type type, int argument, string taker)
    {
        il.Emit(OpCodes.Ldloc_0);
        il.Emit(OpCodes.Sizeof, typeof(LuaValue));
        il.Emit(OpCodes.Ldc_I4, argument);
        il.Emit(OpCodes.Mul);
        il.Emit(OpCodes.Add);
        il.EmitFromLua(type, taker);
    }

    /// <summary>It may be there to be filled: the table that was given for it and its copy are kept for afterwards.</summary>
    private static (LocalBuilder Given, LocalBuilder List) EmitList(ILGenerator il, Type type, int argument, string taker)
    {
        var (given, list) = (il.DeclareLocal(typeof(LuaValue)), il.DeclareLocal(type));
        EmitArgument(il, typeof(LuaValue), argument, taker);
        il.Emit(OpCodes.Stloc, given);
        EmitArgument(il, type, argument, taker);
        // One copy stays on the evaluation stack as the method's argument, the other is kept for
        // FillBack.
        il.Emit(OpCodes.Dup);
        il.Emit(OpCodes.Stloc, list);
        return (given, list);
    }

    /// <summary>
    /// Both branches must leave one value of the parameter's type. With F(int a, int b = 5) called
    /// with one argument, Has gives 1 &lt; 1, false, and the boxed 5 is taken from the defaults.
    /// </summary>
    private static void EmitOptional(ILGenerator il, Type type, int argument, int parameter, string taker)
    {
        var missing = il.DefineLabel();
        var end = il.DefineLabel();
        il.Emit(OpCodes.Ldarga_S, (byte)1);
        il.Emit(OpCodes.Ldc_I4, argument);
        il.EmitHelper(typeof(ScriptBody), nameof(Has));
        il.Emit(OpCodes.Brfalse, missing);
        EmitArgument(il, type, argument, taker);
        il.Emit(OpCodes.Br, end);
        il.MarkLabel(missing);
        il.Emit(OpCodes.Ldarg_0);
        il.Emit(OpCodes.Ldc_I4, parameter);
        il.Emit(OpCodes.Ldelem_Ref);
        il.Emit(OpCodes.Unbox_Any, type);
        il.MarkLabel(end);
    }

    private static void EmitRest(ILGenerator il, Type type, int argument, string taker)
    {
        var array = type.IsArray ? type : type.GetGenericArguments()[0].MakeArrayType();
        il.Emit(OpCodes.Ldarga_S, (byte)1);
        il.Emit(OpCodes.Ldc_I4, argument);
        il.Emit(OpCodes.Ldtoken, array.GetElementType()!);
        il.Emit(OpCodes.Ldstr, taker);
        il.EmitHelper(typeof(ScriptBody), nameof(Rest));
        il.Emit(OpCodes.Castclass, array);
        // A parameter that is no array is built from one by its constructor, as a
        // ReadOnlySpan<int> would be from an int[].
        if (!type.IsArray)
            il.Emit(OpCodes.Newobj, type.GetConstructor([array])!);
    }

    /// <summary>
    /// Reflection gives null for the default of a struct, which could not be unboxed, so an empty
    /// instance is boxed instead. Enums are boxed as their own type.
    /// </summary>
    private static object? DefaultOf(ParameterInfo parameter)
    {
        var type = parameter.ParameterType;
        return parameter.DefaultValue is not { } value ? type.IsValueType ? Activator.CreateInstance(type) : null
            : type.IsEnum ? Enum.ToObject(type, value)
            : value;
    }

    /// <summary>
    /// With further results, the method's own is moved to a local and put first, which changes the
    /// caller's list. For bool F(out int x), ResultAt yields 1, which is dropped, then 2, which is
    /// returned as the count.
    /// </summary>
    private static void EmitReturn(ILGenerator il, Type type, List<LocalBuilder> others)
    {
        if (others.Count > 0 && type != typeof(void))
        {
            var first = il.DeclareLocal(type);
            il.Emit(OpCodes.Stloc, first);
            others.Insert(0, first);
        }

        if (others.Count > 0)
        {
            for (var i = 0; i < others.Count; i++)
            {
                il.Emit(OpCodes.Ldloc, others[i]);
                il.EmitToLua(others[i].LocalType);
                il.Emit(OpCodes.Ldarga_S, (byte)1);
                il.Emit(OpCodes.Ldc_I4, i);
                il.EmitHelper(typeof(ScriptBody), nameof(ResultAt));
                if (i < others.Count - 1)
                    il.Emit(OpCodes.Pop); // the last one tells how many there are
            }
        }
        else if (type == typeof(void))
        {
            il.Emit(OpCodes.Ldarga_S, (byte)1);
            il.EmitHelper(typeof(ScriptBody), nameof(Nothing));
        }
        else if (type != typeof(ValueTask<int>)) // else its results are on the interpreter's stack already
        {
            il.EmitToLua(type);
            il.Emit(OpCodes.Ldarga_S, (byte)1);
            il.EmitHelper(typeof(ScriptBody), nameof(Result));
        }

        il.Emit(OpCodes.Ret);
    }

    // What the compiled bodies call. Left out of them, so that they compile fast: it happens while the game runs.

    // Arguments that the script left out are nil.
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static ref LuaValue Arguments(in Context context, int needed)
    {
        var stack = context.State.Stack;
        // The arguments are the topmost values. With 5 values on the stack, 2 of them arguments,
        // and 3 needed, first is 3 and one nil is pushed. The reference is taken only after the
        // last push.
        var first = stack.Count - context.ArgumentCount;
        while (stack.Count < first + needed)
            stack.Push(LuaValue.Nil);

        return ref stack.UnsafeGet(first);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static object Self(in LuaValue first, string method) =>
        ScriptObject.TargetOf(first) ?? throw new InvalidCastException($"'{method}' needs its object: call it with a colon");

    /// <summary>
    /// Goes by the number given, so a nil that the script wrote out counts as given and does not
    /// bring the default.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static bool Has(in Context context, int index) => index < context.ArgumentCount;

    /// <summary>
    /// Makes the script's table match the list after the call; anything but a table is left alone.
    /// If the method cut three elements to one, places 3 and 2 become nil and place 1 is written
    /// again. Named keys stay.
    /// </summary>
    private static void FillBack(LuaValue given, IList list)
    {
        if (!given.TryRead<LuaTable>(out var table))
            return;

        for (var i = table.ArrayLength; i > list.Count; i--)
            table[i] = LuaValue.Nil;
        for (var i = 0; i < list.Count; i++)
            table[i + 1] = ScriptValue.FromObject(list[i]);
    }

    private static Array Rest(in Context context, int index, RuntimeTypeHandle elements, string taker)
    {
        // A whole array may stand for its elements.
        var element = Type.GetTypeFromHandle(elements)!;
        // Only when it is the sole remaining argument and its element type is the same; it is
        // passed uncopied, so the method writes into the script's own array.
        if (context.ArgumentCount == index + 1 && ScriptObject.TargetOf(context.Arguments[index]) is Array whole
            && whole.GetType().GetElementType() == element)
            return whole;

        // With index 1 and four arguments it has three elements; with none left it is empty, not
        // null.
        var rest = Array.CreateInstance(element, Math.Max(0, context.ArgumentCount - index));
        for (var i = 0; i < rest.Length; i++)
            rest.SetValue(ScriptIl.Convert(context.Arguments[index + i], elements, taker), i);

        return rest;
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static ValueTask<int> Nothing(in Context context) => new(context.Return());

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static ValueTask<int> Result(LuaValue value, in Context context) => new(context.Return(value));

    /// <summary>
    /// Must be called with rising indexes: each call asks for a buffer one longer, in which the
    /// earlier results have to remain, and the last answer is the total.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static ValueTask<int> ResultAt(LuaValue value, in Context context, int index)
    {
        context.GetReturnBuffer(index + 1)[index] = value;
        return new ValueTask<int>(index + 1);
    }
}
