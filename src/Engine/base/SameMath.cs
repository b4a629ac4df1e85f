namespace Engine;

/// <summary>
/// Angles and turns that are the same on every machine. Two players fight each battle side by side, and the last digit of a
/// sine is enough to part them. But each system brings sines of its own, and a processor that can multiply and add at once
/// rounds once where others round twice. Only + - * / and the square root are the same everywhere, and so is what is built on
/// them, here and in the vectors' Dot, Cross, Length, Normalize and Transform by a quaternion. What is only seen or heard may
/// use the system's own.
/// </summary>
public static class SameMath
{
    private const float ToRadians = MathF.PI / 180;

    public static (float Sin, float Cos) SinCos(float radians)
    {
        // The first terms of both series are enough within 45 degrees of the nearest quarter turn.
        var quarters = Math.Round(radians * (2 / Math.PI));
        var rest = radians - quarters * (Math.PI / 2);
        var s = rest * rest;
        var sin = (float)(rest * (1 + s * (-1 / 6d + s * (1 / 120d + s * (-1 / 5040d + s * (1 / 362880d))))));
        var cos = (float)(1 + s * (-1 / 2d + s * (1 / 24d + s * (-1 / 720d + s * (1 / 40320d + s * (-1 / 3628800d))))));
        return ((long)quarters & 3) switch
        {
            0 => (sin, cos),
            1 => (cos, -sin),
            2 => (-sin, -cos),
            _ => (-cos, sin),
        };
    }

    /// <summary>The angle from the x axis to a point, from -π to π.</summary>
    public static float Atan2(float y, float x)
    {
        var (far, near) = ((double)MathF.Abs(x), (double)MathF.Abs(y));
        var isSteep = near > far;
        if (isSteep)
            (far, near) = (near, far);

        // Up to 45 degrees, counted from the axis or from the diagonal, whichever is nearer.
        var isByDiagonal = near > far * 0.41421356;
        var slope = far == 0 ? 0 : isByDiagonal ? (near - far) / (near + far) : near / far;

        // The polynomial of this length that is nearest to the arc tangent between -22.5 and 22.5 degrees.
        var s = slope * slope;
        var angle = slope
            * (1 + s * (-0.33333315 + s * (0.19998472 + s * (-0.14243533 + s * (0.10593814 + s * -0.06078222)))));
        if (isByDiagonal)
            angle += Math.PI / 4;
        if (isSteep)
            angle = Math.PI / 2 - angle;
        if (x < 0)
            angle = Math.PI - angle;

        return MathF.CopySign((float)angle, y);
    }

    /// <summary>The angle with this cosine, from 0 to π.</summary>
    public static float Acos(float cosine) => Atan2((float)Math.Sqrt(1 - (double)cosine * cosine), cosine);

    /// <summary>Turns about z, then x, then y.</summary>
    public static Quaternion Turn(Vector3 degrees)
    {
        var half = degrees * (ToRadians / 2);
        var (x, y, z) = (SinCos(half.X), SinCos(half.Y), SinCos(half.Z));
        return new Quaternion(
            y.Cos * x.Sin * z.Cos + y.Sin * x.Cos * z.Sin,
            y.Sin * x.Cos * z.Cos - y.Cos * x.Sin * z.Sin,
            y.Cos * x.Cos * z.Sin - y.Sin * x.Sin * z.Cos,
            y.Cos * x.Cos * z.Cos + y.Sin * x.Sin * z.Sin);
    }

    /// <summary>Turns about y alone.</summary>
    public static Quaternion Heading(float radians)
    {
        var (sin, cos) = SinCos(radians / 2);
        return new Quaternion(0, sin, 0, cos);
    }

    /// <summary>Turns forward to this way and keeps upright.</summary>
    public static Quaternion Facing(Vector3 way)
    {
        var flat = MathF.Sqrt(way.X * way.X + way.Z * way.Z);
        var (sin, cos) = SinCos(Atan2(-way.Y, flat) / 2);
        return Heading(Atan2(way.X, way.Z)) * new Quaternion(sin, 0, 0, cos);
    }

    /// <summary>Along the straight line between two turns, the short way round.</summary>
    public static Quaternion Lerp(Quaternion from, Quaternion to, float share)
    {
        if (Quaternion.Dot(from, to) < 0)
            to = -to;

        return Quaternion.Normalize(from * (1 - share) + to * share);
    }

    /// <summary>With an even speed, the short way round.</summary>
    public static Quaternion Slerp(Quaternion from, Quaternion to, float share)
    {
        var cosine = Quaternion.Dot(from, to);
        if (MathF.Abs(cosine) > 0.9999f)
            return Lerp(from, to, share); // less than 2 degrees

        if (cosine < 0)
            (to, cosine) = (-to, -cosine);

        var angle = Acos(cosine);
        return (from * SinCos((1 - share) * angle).Sin + to * SinCos(share * angle).Sin) * (1 / SinCos(angle).Sin);
    }
}
