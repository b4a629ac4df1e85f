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
        Candidate? best = null;
        var bestFit = NoFit;
        var tie = false;
        foreach (var candidate in _candidates)
        {
            var fit = candidate.Fit(arguments);
            if (fit < 0 || fit < bestFit)
                continue;

            tie = fit == bestFit;
            best = candidate;
            bestFit = fit;
        }

        if (best is null || tie)
            throw new LuaRuntimeException(context.State, Complaint(arguments, bestFit));

        return best.Body(context, cancel);
    }

    private string Complaint(ReadOnlySpan<LuaValue> arguments, int fit)
    {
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
        private readonly Type[] _inputs = InputsOf(method);
        private readonly int _needed = ScriptMethod.ArgumentsNeededBy(method);
        private readonly bool _takesRest = Array.Exists(method.GetParameters(), ScriptMethod.TakesRest);
        private Body? _body;

        public MethodBase Method => method;

        public Body Body => _body ??= ScriptBody.Compile(method);

        public int Fit(ReadOnlySpan<LuaValue> arguments)
        {
            if (arguments.Length < _needed || arguments.Length > _inputs.Length && !_takesRest)
                return NoFit;

            // A method made for this number of arguments goes before one that fills up or collects.
            var sum = _takesRest ? 0 : arguments.Length == _inputs.Length ? 2 * ByCount : ByCount;
            for (var i = 0; i < arguments.Length; i++)
            {
                var fit = FitOf(arguments[i], _inputs[Math.Min(i, _inputs.Length - 1)]);
                if (fit < 0)
                    return NoFit;

                sum += fit;
            }

            return sum;
        }

        // Out parameters are not passed. Of collected arguments the type of each counts.
        private static Type[] InputsOf(MethodBase method)
        {
            var inputs = new List<Type>();
            if (!method.IsStatic && !method.IsConstructor)
                inputs.Add(method.DeclaringType!);

            foreach (var parameter in method.GetParameters())
            {
                var type = parameter.ParameterType;
                if (ScriptMethod.TakesRest(parameter))
                    inputs.Add(type.GetElementType() ?? type.GetGenericArguments()[0]);
                else if (!parameter.IsOut && type != typeof(LuaFunctionExecutionContext))
                    inputs.Add(type.IsByRef ? type.GetElementType()! : type);
            }

            return [.. inputs];
        }
    }

    private static int FitOf(LuaValue value, Type type)
    {
        if (type == typeof(LuaValue) || type == typeof(object))
            return Any;

        var code = type.IsValueType ? Type.GetTypeCode(Nullable.GetUnderlyingType(type) ?? type) : TypeCode.Object;
        var isNumber = code is >= TypeCode.Char and <= TypeCode.Double;
        switch (value.Type)
        {
            case LuaValueType.Nil:
                return type.IsValueType && Nullable.GetUnderlyingType(type) is null ? NoFit : Converted;
            case LuaValueType.Boolean:
                return code == TypeCode.Boolean ? Exact : NoFit;
            case LuaValueType.Number when isNumber:
                // Whole numbers: int, then the other whole types, then those with fractions. Others the other way round.
                var number = value.Read<double>();
                var whole = number == Math.Truncate(number);
                var holdsFractions = code is TypeCode.Single or TypeCode.Double;
                return whole == holdsFractions ? Converted : code is TypeCode.Int32 or TypeCode.Double && !type.IsEnum ? Exact : Close;
            case LuaValueType.Number:
                return type == typeof(string) ? Converted - 1 : NoFit;
            case LuaValueType.String:
                return type == typeof(string) ? Exact : isNumber && value.TryRead<double>(out _) ? Converted - 1 : NoFit;
            case LuaValueType.Table:
                return type == typeof(LuaTable) ? Exact : typeof(IEnumerable).IsAssignableFrom(type) && type != typeof(string) ? Close : NoFit;
            case LuaValueType.Function:
                return type == typeof(LuaFunction) ? Exact : type.IsSubclassOf(typeof(Delegate)) ? Close : type == typeof(IEnumerator) ? Converted : NoFit;
            case LuaValueType.Thread:
                return type == typeof(LuaState) ? Exact : type == typeof(IEnumerator) ? Close : NoFit;
            default:
                return ScriptValue.ToObject(value, type) is null ? NoFit : Close + DepthOf(type);
        }
    }

    // The nearer a class is to the object's own, the better it fits.
    private static int DepthOf(Type type)
    {
        var depth = 0;
        for (var t = type.BaseType; t is not null; t = t.BaseType)
            depth++;

        return depth;
    }
}
