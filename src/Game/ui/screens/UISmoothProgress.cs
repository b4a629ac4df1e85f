namespace Meridel;

/// <summary>
/// Moves a shown value towards the last one reported: slowly at first, fastest in the middle. Loads report in coarse
/// steps and wait until the value has arrived.
/// </summary>
public sealed class UISmoothProgress
{
    public enum Formula { None, Quadratic }

    /// <summary>How fast a run is; without a formula as fast as it has come.</summary>
    public class FormulaParameter
    {
        public float speedScaleControl = 0.6f;
        public Formula formulaType = Formula.None;

        public Formula FormulaType => formulaType;
    }

    public sealed class QuadraticFormulaParameter : FormulaParameter
    {
        public float QuadraticFormulaA = 30;

        public QuadraticFormulaParameter(float speedScale, float formulaA)
        {
            speedScaleControl = speedScale;
            QuadraticFormulaA = formulaA;
            formulaType = Formula.Quadratic;
        }
    }

    private const float LeastStep = 0.001f; // a frame, and a second for each unit of the way

    private FormulaParameter formulaParameter = new();
    private float startProgressValue, endProgressValue, currentProgressValue;
    private bool reachedEndProgressValue, inited;
    private float? _next; // reported during a run

    public float StartProgress => startProgressValue;
    public float EndProgress => endProgressValue;
    public float CurrentProgress => Math.Min(1, currentProgressValue);
    public Formula FormulaType => formulaParameter.FormulaType;

    /// <summary>The value stands at the last one reported.</summary>
    public bool ReachedEndProgress => reachedEndProgressValue && _next is null;

    public void Init(FormulaParameter? parameter)
    {
        if (parameter is null)
            return;

        formulaParameter = parameter;
        inited = true;
    }

    public void Reset()
    {
        startProgressValue = endProgressValue = currentProgressValue = 0;
        reachedEndProgressValue = false;
        _next = null;
    }

    /// <summary>Begins a run from where the value is. False when it is there already.</summary>
    public bool SetProgress(float progress)
    {
        if (!inited)
        {
            Repo.LogError("You should initialize UISmoothProgress before use!");
            return false;
        }

        _next = null;
        if (IsSame(progress, currentProgressValue))
        {
            reachedEndProgressValue = true;
            return false;
        }

        startProgressValue = currentProgressValue;
        endProgressValue = progress;
        reachedEndProgressValue = false;
        return true;
    }

    /// <summary>
    /// Like SetProgress, but a higher value lets the run under way end first: who reports every frame would hold the
    /// value at the slow start of a run.
    /// </summary>
    internal void Follow(float progress)
    {
        if (reachedEndProgressValue || currentProgressValue == startProgressValue || progress < endProgressValue)
            SetProgress(progress);
        else
            _next = progress;
    }

    /// <summary>Once a frame. False while nothing moves.</summary>
    public bool Update() => Move(Clock.Delta);

    internal bool Move(float seconds)
    {
        if (!inited || reachedEndProgressValue)
            return false;

        var way = endProgressValue - startProgressValue;
        var sign = way < 0 ? -1 : 1;
        var length = Math.Max(Math.Abs(way), LeastStep);
        var share = (currentProgressValue - startProgressValue) * sign / length;
        var speed = Math.Max(GetSpeedByFormula(share), LeastStep);
        currentProgressValue += sign * Math.Max(LeastStep, length * speed * seconds * formulaParameter.speedScaleControl);

        if ((endProgressValue - currentProgressValue) * sign > 0)
            return true;

        currentProgressValue = endProgressValue;
        reachedEndProgressValue = true;
        if (_next is { } next)
            SetProgress(next);

        return true;
    }

    public float GetSpeedByFormula(float x) => FormulaType == Formula.Quadratic ? SpeedQuadraticFormula(x) : x;

    public float SpeedQuadraticFormula(float x) =>
        x is >= 0 and <= 1 && formulaParameter is QuadraticFormulaParameter quadratic ? quadratic.QuadraticFormulaA * (x - x * x) : 0;

    // As far as such numbers can tell.
    private static bool IsSame(float a, float b) =>
        Math.Abs(a - b) < Math.Max(1e-6f * Math.Max(Math.Abs(a), Math.Abs(b)), 8 * float.Epsilon);
}
