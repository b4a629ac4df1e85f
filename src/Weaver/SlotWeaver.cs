/*
 * Rewrites a compiled module so that a script can take over its methods at run time. Run walks the
 * types, HasSlots and HasSlot pick the methods, and Weave gives each of these a static field in
 * OverrideSlots, a private method that calls the script, and a test of the field ahead of its
 * first instruction. The helpers that the new code calls must be in the same module, where the
 * constructor looks them up. A module is woven once: fields in OverrideSlots show that it is done.
 */
using Meridel;
using Mono.Cecil;
using Mono.Cecil.Cil;
using Mono.Cecil.Rocks;

namespace Weaver;

/// <summary>
/// Adds to the head of every method of the game's classes:
/// <code>
/// if (OverrideSlots.KEY != null &amp;&amp; ScriptOverride.Answers(OverrideSlots.KEY, this))
///     return ByScript(arguments);
/// </code>
/// The call of the script stands in a method beside it, so that small methods stay small.
/// </summary>
internal sealed class SlotWeaver
{
    private const int HiddenLine = 0xFEEFEE; // debuggers step over it

    private readonly ModuleDefinition _module;
    private readonly TypeDefinition _slots, _override, _call;
    private readonly MethodDefinition _answers, _begin, _add, _run, _result, _end;

    public SlotWeaver(ModuleDefinition module)
    {
        _module = module;
        _slots = Find("OverrideSlots");
        _override = Find("ScriptOverride");
        _call = Find("ScriptCall");
        _answers = Find(_override, "Answers");
        _begin = Find(_override, "Begin");
        _add = Find(_call, "Add");
        _run = Find(_call, "Run");
        _result = Find(_call, "Result");
        _end = Find(_call, "End");
    }

    /// <summary>False when the assembly has its slots already.</summary>
    public bool Run()
    {
        // Fields here are the mark of a finished weaving; a second pass would put another test
        // before the first.
        if (_slots.HasFields)
            return false;

        foreach (var type in _module.GetTypes().ToArray())
        {
            if (!HasSlots(type))
                continue;

            // A copy, because Weave adds methods to this very collection.
            foreach (var method in type.Methods.ToArray())
            {
                if (HasSlot(method))
                    Weave(method);
            }
        }

        return true;
    }

    private static bool HasSlots(TypeDefinition type)
    {
        // Interfaces are no classes here, but structs are and need their own test: their argument
        // 0 is an address, where the woven code passes an object. Methods of delegates have no
        // body.
        if (!type.IsClass || type.IsValueType || type.BaseType?.FullName == "System.MulticastDelegate")
            return false;

        // Goes outward, so that an attribute on a class also covers the classes nested in it, and
        // whatever lies inside a compiler-made closure is left out.
        for (var t = type; t is not null; t = t.DeclaringType)
        {
            if (t.Name.StartsWith('<') || Has(t, nameof(NoOverridesAttribute)))
                return false;
        }

        return true;
    }

    // Names with "<" are the compiler's: lambdas and local functions.
    private static bool HasSlot(MethodDefinition method) =>
        method is { HasBody: true, IsConstructor: false, HasGenericParameters: false }
        && method.Name != "Finalize" && !method.Name.StartsWith('<')
        && !Bare(method.ReturnType).IsByReference && CanPass(Bare(method.ReturnType))
        && method.Parameters.All(p => CanPass(ValueType(p.ParameterType)));

    /// <summary>
    /// Add and Result are generic in the type passed, and neither pointers nor ref structs such as
    /// Span can be type arguments.
    /// </summary>
    private static bool CanPass(TypeReference type) =>
        !type.IsPointer && !type.IsFunctionPointer
        && !(type.IsValueType && Has(type.Resolve(), "IsByRefLikeAttribute"));

    private static bool Has(TypeDefinition type, string attribute) => type.CustomAttributes.Any(a => a.AttributeType.Name == attribute);

    private void Weave(MethodDefinition method)
    {
        // The made methods have other names and do not disturb the count. A lone Move gets its key
        // without parameter types; beside a second Move both are told apart by theirs, so adding
        // an overload changes the key of the first.
        var isOverloaded = method.DeclaringType.Methods.Count(m => m.Name == method.Name) > 1;
        var parameters = method.Parameters.Select(p => p.ParameterType.FullName);
        var key = OverrideKey.Of(method.DeclaringType.FullName, method.Name, isOverloaded ? parameters : null);
        var slot = new FieldDefinition(key, FieldAttributes.Assembly | FieldAttributes.Static, _override);
        _slots.Fields.Add(slot);

        var byScript = NewCall(method, slot);
        // Must come before AddTest, which reads the new method's DeclaringType; that is null until
        // the method is added.
        method.DeclaringType.Methods.Add(byScript);
        AddTest(method, slot, byScript);
    }

    private void AddTest(MethodDefinition method, FieldDefinition slot, MethodDefinition byScript)
    {
        // Both branches lead here when no script answers. Jumps and try blocks that began at this
        // instruction still do, so a loop does not repeat the test and the new ret lies outside
        // the try.
        var compiled = method.Body.Instructions[0];
        var il = method.Body.GetILProcessor();
        void Add(Instruction instruction) => il.InsertBefore(compiled, instruction);

        var first = il.Create(OpCodes.Ldsfld, slot);
        Add(first);
        Add(il.Create(OpCodes.Brfalse, compiled));
        Add(il.Create(OpCodes.Ldsfld, slot));
        Add(il.Create(method.HasThis ? OpCodes.Ldarg_0 : OpCodes.Ldnull));
        Add(il.Create(OpCodes.Call, _answers));
        Add(il.Create(OpCodes.Brfalse, compiled));
        // Arguments go on in the order of the signature, the object first; for ref and out
        // parameters that is the caller's address, so what the script sets arrives there directly.
        if (method.HasThis)
            Add(il.Create(OpCodes.Ldarg_0));

        foreach (var parameter in method.Parameters)
            Add(il.Create(OpCodes.Ldarg, parameter));

        Add(il.Create(OpCodes.Call, InOwnType(byScript)));
        Add(il.Create(OpCodes.Ret));
        method.Body.OptimizeMacros(); // the shorter, the more callers take it in

        var lines = method.DebugInformation.SequencePoints;
        if (lines.Count > 0)
        {
            // The hidden point covers the new head up to the old first line, whose own point stays
            // at its instruction.
            lines.Insert(0, new SequencePoint(first, lines[0].Document)
            {
                StartLine = HiddenLine,
                EndLine = HiddenLine,
            });
        }
    }

    // Hands the object and the arguments to the script, and back comes the result, then what the out and ref parameters hold.
    private MethodDefinition NewCall(MethodDefinition method, FieldDefinition slot)
    {
        // The "<" in the name keeps it clear of names written in C# and makes HasSlot refuse it.
        var made = new MethodDefinition(
            $"<by script>{method.Name}", MethodAttributes.Private | MethodAttributes.HideBySig, method.ReturnType)
        {
            IsStatic = method.IsStatic,
            HasThis = method.HasThis,
            NoInlining = true, // it hardly ever runs, and whoever takes in the method would be compiled with it
        };
        foreach (var parameter in method.Parameters)
            made.Parameters.Add(
                new ParameterDefinition(
                    parameter.Name,
                    parameter.Attributes & (ParameterAttributes.In | ParameterAttributes.Out),
                    parameter.ParameterType));

        // Kept in a local and called by address, so that Add, Run, Result and End work on the same
        // value.
        var call = new VariableDefinition(_call);
        made.Body.Variables.Add(call);
        made.Body.InitLocals = true;
        var il = made.Body.GetILProcessor();
        il.Emit(OpCodes.Ldsfld, slot);
        il.Emit(method.HasThis ? OpCodes.Ldarg_0 : OpCodes.Ldnull);
        il.Emit(OpCodes.Call, _begin);
        il.Emit(OpCodes.Stloc, call);
        if (method.HasThis)
        {
            il.Emit(OpCodes.Ldloca, call);
            il.Emit(OpCodes.Ldarg_0);
            il.Emit(OpCodes.Call, For(_add, OwnType(method.DeclaringType)));
        }

        // For a method int M(ref int a, in int b, out int c) the script is given the object, a and
        // b; back come the return value, then a, then c.
        foreach (var parameter in made.Parameters)
        {
            if (parameter.IsOut)
                continue;

            var type = ValueType(parameter.ParameterType);
            il.Emit(OpCodes.Ldloca, call);
            il.Emit(OpCodes.Ldarg, parameter);
            if (type != parameter.ParameterType)
                il.Emit(OpCodes.Ldobj, type);

            il.Emit(OpCodes.Call, For(_add, type));
        }

        il.Emit(OpCodes.Ldloca, call);
        il.Emit(OpCodes.Call, _run);
        // The return value stays on the stack beneath all that follows until the final ret.
        if (Bare(method.ReturnType).MetadataType != MetadataType.Void)
        {
            il.Emit(OpCodes.Ldloca, call);
            il.Emit(OpCodes.Call, For(_result, method.ReturnType));
        }

        foreach (var parameter in made.Parameters)
        {
            var type = ValueType(parameter.ParameterType);
            if (type == parameter.ParameterType || parameter.IsIn)
                continue;

            // Stobj wants the address below the value, so the parameter is loaded before Result is
            // called.
            il.Emit(OpCodes.Ldarg, parameter);
            il.Emit(OpCodes.Ldloca, call);
            il.Emit(OpCodes.Call, For(_result, type));
            il.Emit(OpCodes.Stobj, type);
        }

        il.Emit(OpCodes.Ldloca, call);
        il.Emit(OpCodes.Call, _end);
        il.Emit(OpCodes.Ret);
        return made;
    }

    // What a parameter holds, whether it is passed by value or by reference.
    private static TypeReference ValueType(TypeReference type) =>
        Bare(type) is ByReferenceType reference ? reference.ElementType : type;

    // Setters for initialisers return a void with a mark on it.
    private static TypeReference Bare(TypeReference type) => type is IModifierType modified ? Bare(modified.ElementType) : type;

    private static GenericInstanceMethod For(MethodDefinition method, TypeReference type) => new(method) { GenericArguments = { type } };

    // Inside a generic class its members are named with its own parameters.
    private static TypeReference OwnType(TypeDefinition type)
    {
        if (!type.HasGenericParameters)
            return type;

        // For a class Box with parameter T this is Box of T, not the open Box, whose members
        // running code cannot call.
        var own = new GenericInstanceType(type);
        foreach (var parameter in type.GenericParameters)
            own.GenericArguments.Add(parameter);

        return own;
    }

    private static MethodReference InOwnType(MethodDefinition method)
    {
        if (!method.DeclaringType.HasGenericParameters)
            return method;

        var own = new MethodReference(method.Name, method.ReturnType, OwnType(method.DeclaringType)) { HasThis = method.HasThis };
        foreach (var parameter in method.Parameters)
            own.Parameters.Add(new ParameterDefinition(parameter.ParameterType));

        return own;
    }

    private TypeDefinition Find(string type) =>
        _module.GetType("Meridel", type) ?? throw new InvalidOperationException($"{_module.Name} has no {type}");

    private static MethodDefinition Find(TypeDefinition type, string method) => type.Methods.Single(m => m.Name == method);
}
