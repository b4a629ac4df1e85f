/*
 * Picks, at each call, which of several methods of one name a script means, and runs its compiled
 * body. Call first looks for a single candidate that takes the number of arguments; failing that,
 * it scores all of them and takes the highest sum, or throws with the list from Complaint. A
 * Candidate adds up a large share for the argument count and a small one from the Input of each
 * argument. The scores must agree with the conversions in ScriptValue, since a chosen body still
 * has to convert what it gets.
 */
using System.Collections;
using System.Reflection;
using System.Text;
using Lua;
using Body = System.Func<Lua.LuaFunctionExecutionContext, System.Threading.CancellationToken, System.Threading.Tasks.ValueTask<int>>;

namespace Meridel;

/// <summary>
/// Methods of one name. The number of arguments decides first, then how exactly each fits. Scripts
/// must not depend on luck: when two fit equally well, the call is an error that names them.
/// </summary>
[NoOverrides]
internal sealed class ScriptOverloads
{
    /// <summary>
    /// The steps lie far enough apart that small additions, such as a type code (at most 14) or the
    /// depth of a class, do not lift a fit into the next one. One argument gives about 1000 at
    /// most, so ByCount outweighs the arguments of any call with fewer than some hundreds of them.
    /// Only NoFit is negative, which is what the tests for less than zero rely on.
    /// </summary>
    private const int NoFit = -1, Any = 0, Converted = 10, Close = 100, Exact = 1000, ByCount = 1_000_000;

    private readonly string _name;
    private readonly Candidate[] _candidates;

    public ScriptOverloads(string name, List<MethodBase> methods)
    {
        _name = name;
        _candidates = methods.ConvertAll(m => new Candidate(m)).ToArray();
    }

    public ValueTask<int> Call(LuaFunctionExecutionContext context, CancellationToken cancel)
    {
        var arguments = context.Arguments;
        // The types are not looked at here, so an argument of the wrong type is left to the body.
        // Null also comes back when no candidate takes the count; then the loop below finds
        // nothing either and the call fails.
        if (OnlyOneFor(arguments.Length) is { } only)
            return only.Body(context, cancel);

        Candidate? best = null;
        var bestFit = NoFit;
        var tie = false;
        foreach (var candidate in _candidates)
        {
            var fit = candidate.Fit(arguments);
            if (fit < 0 || fit < bestFit)
                continue;

            // A better fit clears an earlier tie, an equal one sets it. The first fit cannot be a
            // tie, because bestFit starts at NoFit and real sums are positive.
            tie = fit == bestFit;
            best = candidate;
            bestFit = fit;
        }

        if (best is null || tie)
            throw new LuaRuntimeException(context.State, Complaint(arguments, bestFit));

        return best.Body(context, cancel);
    }

    // Mostly the number of arguments says it all.
    private Candidate? OnlyOneFor(int count)
    {
        Candidate? found = null;
        foreach (var candidate in _candidates)
        {
            if (!candidate.Takes(count))
                continue;

            if (found is not null)
                return null;

            found = candidate;
        }

        return found;
    }

    private string Complaint(ReadOnlySpan<LuaValue> arguments, int fit)
    {
        // A negative fit means that nothing matched, and then every candidate is listed. Otherwise
        // the scores are worked out again, to list only those that share the best one.
        var text = new StringBuilder(fit < 0 ? "no '" : "more than one '").Append(_name).Append("' fits these arguments:");
        foreach (var candidate in _candidates)
        {
            if (fit < 0 || candidate.Fit(arguments) == fit)
                text.Append("\n\t").Append(candidate.Method);
        }

        return text.ToString();
    }

    private sealed class Candidate(MethodBase method)
    {
        private readonly Input[] _inputs = InputsOf(method);
        private readonly int _needed = ScriptMethod.ArgumentsNeededBy(method);
        private readonly bool _takesRest = Array.Exists(method.GetParameters(), ScriptMethod.TakesRest);
        private readonly int _outs = OutsOf(method);
        private Body? _body;

        public MethodBase Method => method;

        /// <summary>
        /// Compiled when the candidate is first chosen, so overloads that no script calls cost no
        /// compilation.
        /// </summary>
        public Body Body => _body ??= ScriptBody.Compile(method);

        public bool Takes(int count) => count >= _needed && (count <= _inputs.Length || _takesRest);

        public int Fit(ReadOnlySpan<LuaValue> arguments)
        {
            if (!Takes(arguments.Length))
                return NoFit;

            // A method made for this number of arguments goes before one that fills up or collects.
            var sum = ByCount;
            // The exact number of arguments starts at 3,000,000, one that leaves optional
            // parameters out at 2,000,000, and one that collects a rest at 1,000,000, even if the
            // count happens to match.
            if (!_takesRest)
                sum += arguments.Length == _inputs.Length ? 2 * ByCount : ByCount;

            // Given one whole number, Get(int) and Get(int, out object) would both reach
            // 3,001,000. The out parameter costs the second 1, so the plain one wins instead of a
            // tie.
            sum -= _outs;
            for (var i = 0; i < arguments.Length; i++)
            {
                // Arguments past the last input belong to the rest and are measured against its
                // element type. A method without inputs gets here only with no arguments, so the
                // index never becomes -1.
                var fit = _inputs[Math.Min(i, _inputs.Length - 1)].Fit(arguments[i]);
                if (fit < 0)
                    return NoFit;

                sum += fit;
            }

            return sum;
        }

        // Of those that take the same, the plain one goes first, then the one whose out parameter can be anything.
        private static int OutsOf(MethodBase method)
        {
            var outs = 0;
            foreach (var parameter in method.GetParameters())
            {
                if (parameter.IsOut)
                    outs += parameter.ParameterType.GetElementType() == typeof(object) ? 1 : 2;
            }

            return outs;
        }

        // Out parameters are not passed. Of collected arguments the type of each counts.
        private static Input[] InputsOf(MethodBase method)
        {
            var inputs = new List<Input>();
            if (!method.IsStatic && !method.IsConstructor)
                inputs.Add(new Input(method.DeclaringType!));

            foreach (var parameter in method.GetParameters())
            {
                var type = parameter.ParameterType;
                // An array tells its element type; a span has none, so its generic argument is
                // taken. For params string[] each collected argument is measured as a string.
                if (ScriptMethod.TakesRest(parameter))
                    inputs.Add(new Input(type.GetElementType() ?? type.GetGenericArguments()[0]));
                else if (!parameter.IsOut && type != typeof(LuaFunctionExecutionContext))
                    inputs.Add(new Input(type.IsByRef ? type.GetElementType()! : type));
            }

            return [.. inputs];
        }
    }

    /// <summary>What a parameter takes. Kept, since a call of an overloaded method asks it for each of them.</summary>
    private sealed class Input(Type type)
    {
        private readonly bool _takesAll = type == typeof(LuaValue) || type == typeof(object);
        private readonly bool _takesNil = !type.IsValueType || Nullable.GetUnderlyingType(type) is not null;
        private readonly TypeCode _code = ScriptValue.CodeOf(Nullable.GetUnderlyingType(type) ?? type);
        private readonly int _depth = DepthOf(type);
        private readonly int _fitOfTable = FitOfTable(type);

        private bool IsNumber => ScriptValue.IsNumber(_code);

        public int Fit(in LuaValue value)
        {
            if (_takesAll)
                return Any;

            switch (value.Type)
            {
                case LuaValueType.Nil:
                    return _takesNil ? Converted : NoFit;
                case LuaValueType.Boolean:
                    return _code == TypeCode.Boolean ? Exact : NoFit;
                case LuaValueType.Number when IsNumber:
                    return FitOfNumber(value);
                case LuaValueType.Number:
                    // This gives 9, less than any number type gives a number it can hold. So 3
                    // goes to F(double) with 24 before F(string).
                    return type == typeof(string) ? Converted - 1 : NoFit;
                case LuaValueType.String when type == typeof(string):
                    return Exact;
                case LuaValueType.String:
                    return IsNumber && value.TryRead<double>(out _) ? Converted - 1 : NoFit;
                case LuaValueType.Table:
                    return _fitOfTable;
                case LuaValueType.Function:
                    if (type == typeof(LuaFunction))
                        return Exact;

                    if (type.IsSubclassOf(typeof(Delegate)))
                        return Close;

                    // A function can become a routine, but LuaFunction and delegates go first. For
                    // a thread, below, the routine is the closer use.
                    return type == typeof(IEnumerator) ? Converted : NoFit;
                case LuaValueType.Thread when type == typeof(LuaState):
                    return Exact;
                case LuaValueType.Thread:
                    return type == typeof(IEnumerator) ? Close : NoFit;
                default:
                    // For an object of class B, derived from A, which derives from object, a
                    // parameter B gives 102, A gives 101 and an interface 100. Userdata that is no
                    // ScriptObject has a null target, which is an instance of nothing.
                    return type.IsInstanceOfType(ScriptObject.TargetOf(value)) ? Close + _depth : NoFit;
            }
        }

        private static int FitOfTable(Type type) =>
            type == typeof(LuaTable) ? Exact
            : type.IsArray ? Close + 1 // before a list
            : ScriptCollections.CanCopyTo(type) ? Close
            : NoFit;

        // Whole numbers: int, then the other whole types from the widest down, then those with fractions.
        // Other numbers the other way round.
        private int FitOfNumber(in LuaValue value)
        {
            var number = ScriptValue.NumberIn(value);
            var holdsFractions = _code is TypeCode.Single or TypeCode.Double;
            // Cut off before the range is checked, as in the conversion: 255.7 fits a byte, 256
            // does not. NaN is in no range, so no whole type takes it.
            if (!holdsFractions && !ScriptValue.IsInRange(Math.Truncate(number), _code))
                return NoFit;

            var isWhole = number == Math.Truncate(number);
            // True for a whole number against a type with fractions, and for a fraction against a
            // whole type. For 3 the scores are int 1000, long 111, byte 106, an enum 100, double
            // 24; for 2.5 they are double 1000, float 113, long 21, int 19. An int? scores like an
            // int, so overloads that differ only in that are a tie.
            if (isWhole == holdsFractions)
                return Converted + (int)_code;

            if (type.IsEnum)
                return Close;

            return _code is TypeCode.Int32 or TypeCode.Double ? Exact : Close + (int)_code;
        }

        // The nearer a class is to the object's own, the better it fits.
        private static int DepthOf(Type type)
        {
            var depth = 0;
            // An interface has no base type and gets 0, as object does, so a class the object
            // derives from goes before an interface it implements.
            for (var t = type.BaseType; t is not null; t = t.BaseType)
                depth++;

            return depth;
        }
    }
}
