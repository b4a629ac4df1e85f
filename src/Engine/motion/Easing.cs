namespace Engine;

public enum Ease
{
    Linear = 1,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InExpo, OutExpo, InOutExpo,
    InBack, OutBack, InOutBack,
    InElastic, OutElastic, InOutElastic,
    InBounce, OutBounce, InOutBounce,
}

/// <summary>The shapes of a movement from 0 to 1.</summary>
public static class Easing
{
    private const float Overshoot = 1.70158f; // goes 10 % too far

    /// <summary>0 and 1 stay; between them Back and Elastic leave the range. An unknown ease is linear.</summary>
    public static float At(Ease ease, float t)
    {
        if (ease is <= Ease.Linear or > Ease.InOutBounce || t is <= 0 or >= 1)
            return t;

        // From here on each kind has three eases: in, out, and in until the middle, then out.
        var (kind, way) = Math.DivRem((int)ease - (int)Ease.InSine, 3);
        return way switch
        {
            0 => In(kind, t),
            1 => 1 - In(kind, 1 - t),
            _ => t < 0.5f ? In(kind, 2 * t) / 2 : 1 - In(kind, 2 - 2 * t) / 2,
        };
    }

    /// <summary>A push that swings back to 0: the share of its strength at the time t of 0 to 1.</summary>
    /// <param name="vibrato">Half swings in all.</param>
    /// <param name="elasticity">How far it swings to the other side, 0 to 1.</param>
    public static float Punch(float t, int vibrato, float elasticity)
    {
        if (t is <= 0 or >= 1)
            return 0;

        var swing = MathF.Sin(t * MathF.PI * Math.Max(vibrato, 1)) * (1 - t);
        return swing < 0 ? swing * elasticity : swing;
    }

    private static float In(int kind, float t) => kind switch
    {
        0 => 1 - MathF.Cos(t * MathF.PI / 2),
        1 => t * t,
        2 => t * t * t,
        3 => MathF.Pow(2, 10 * (t - 1)),
        4 => t * t * ((Overshoot + 1) * t - Overshoot),
        5 => -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1.075f) * MathF.Tau / 0.3f),
        _ => 1 - Fall(1 - t),
    };

    /// <summary>A ball that falls on 1 and bounces three times, each time half as long.</summary>
    private static float Fall(float t)
    {
        const float Unit = 1 / 2.75f; // the first fall takes 1 unit, the bounces 1, 0.5 and 0.25
        var (middle, height) = t switch
        {
            < Unit => (0, 1f),
            < 2 * Unit => (1.5f * Unit, 0.25f),
            < 2.5f * Unit => (2.25f * Unit, 0.0625f),
            _ => (2.625f * Unit, 0.015625f),
        };
        var away = (t - middle) / Unit;
        return 1 - height + away * away;
    }
}
