namespace Engine;

public record struct CurveKey(float Time, float Value, float SlopeIn = 0, float SlopeOut = 0);

/// <summary>A cubic Hermite curve, constant outside its keys.</summary>
public sealed class Curve
{
    public Curve(params CurveKey[] keys) => Keys = keys;
    public IReadOnlyList<CurveKey> Keys { get; }
    public float At(float time) => throw null!;
}
