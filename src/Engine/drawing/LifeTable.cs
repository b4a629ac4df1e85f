using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Size and opacity over a particle's life as one short table, since thousands ask in every frame. Without a curve a
/// share is 1, and it is never below 0.
/// </summary>
internal sealed class LifeTable
{
    private const int Steps = 32;

    // Size and opacity, and by how much each grows until the next row.
    private readonly Vector4[] _rows = new Vector4[Steps + 1];
    private Curve? _sizes, _alphas;
    private bool _isBaked;

    public float HighestSize { get; private set; }

    public void Bake(Curve? sizes, Curve? alphas)
    {
        if (_isBaked && sizes == _sizes && alphas == _alphas)
            return;

        (_sizes, _alphas, _isBaked, HighestSize) = (sizes, alphas, true, 0);
        var next = Row(Steps);
        for (var i = Steps; i >= 0; i--)
        {
            var row = Row(i);
            _rows[i] = new Vector4(row, next.X - row.X, next.Y - row.Y);
            HighestSize = MathF.Max(HighestSize, row.X);
            next = row;
        }
    }

    /// <param name="life">From 0 to 1.</param>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public (float Size, float Alpha) At(float life)
    {
        var place = life * Steps;
        var step = float.ConvertToIntegerNative<int>(place); // a cast would also see to what lies outside of the integers
        ref readonly var row = ref _rows[step];
        var part = place - step;
        return (row.X + row.Z * part, row.Y + row.W * part);
    }

    private Vector2 Row(int step)
    {
        var life = (float)step / Steps;
        return Vector2.Max(new Vector2(_sizes?.At(life) ?? 1, _alphas?.At(life) ?? 1), Vector2.Zero);
    }
}
