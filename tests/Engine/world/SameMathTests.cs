/*
 * Compares the functions of SameMath with those of System.Math and System.Numerics, which serve as
 * the reference. One test sweeps evenly over the arguments of the plain functions, one checks the
 * sides and the origin for Atan2, and one tries random rotations. The tests share no state, just
 * the tolerances.
 */
namespace Engine.Tests;

public class SameMathTests
{
    // Between two neighbouring floats around 1.
    private const double LastDigit = 1.2e-7;

    [Fact]
    public void Sines_and_angles_are_as_exact_as_a_float_can_be()
    {
        // Covers angles from -100 to 100 radians, many turns each way, and cosines from -1 to 1
        // with both ends.
        for (var i = -100_000; i <= 100_000; i++)
        {
            var angle = i * 0.001f;
            var (sin, cos) = SameMath.SinCos(angle);
            // Both sides get the same rounded float, so the rounding in i * 0.001f does not count
            // as an error.
            Assert.Equal(Math.Sin(angle), sin, LastDigit);
            Assert.Equal(Math.Cos(angle), cos, LastDigit);

            var (x, y) = (i * 0.01f, 100f);
            // Angles go up to pi, and between 2 and 4 neighbouring floats lie twice as far apart
            // as just above 1, hence the doubled tolerance.
            Assert.Equal(Math.Atan2(y, x), SameMath.Atan2(y, x), 2 * LastDigit);
            Assert.Equal(Math.Atan2(-x, -y), SameMath.Atan2(-x, -y), 2 * LastDigit);

            var cosine = i / 100_000f;
            Assert.Equal(Math.Acos(cosine), SameMath.Acos(cosine), 2 * LastDigit);
        }
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(0, 1, 0)]
    [InlineData(1, 1, 45)]
    [InlineData(1, 0, 90)]
    [InlineData(0, -1, 180)]
    [InlineData(-1, -1, -135)]
    [InlineData(-1, 0, -90)]
    public void An_angle_has_the_side_of_its_point(float y, float x, float degrees) =>
        Assert.Equal(degrees, float.RadiansToDegrees(SameMath.Atan2(y, x)), 1e-5f);

    [Fact]
    public void Turns_are_those_of_the_system_but_for_the_last_digit()
    {
        // The fixed seed gives the same thousand cases in each run.
        var random = new Random(1);
        for (var i = 0; i < 1000; i++)
        {
            var degrees = new Vector3(random.Next(-360, 360), random.Next(-360, 360), random.Next(-360, 360));
            var (x, y, z) = (float.DegreesToRadians(degrees.X), float.DegreesToRadians(degrees.Y), float.DegreesToRadians(degrees.Z));
            var turn = SameMath.Turn(degrees);
            // The system's method takes the angle about y first, then x, then z, and in radians,
            // while Turn takes a vector in degrees.
            AssertNear(Quaternion.CreateFromYawPitchRoll(y, x, z), turn);
            AssertNear(Quaternion.CreateFromAxisAngle(Vector3.UnitY, y), SameMath.Heading(y));

            var way = Vector3.Transform(Vector3.UnitZ, turn);
            // Facing gets a direction alone and cannot know the roll of turn, so the rotations are
            // not compared. It must look the same way and keep its right axis level.
            Assert.True(Vector3.Distance(way, Vector3.Transform(Vector3.UnitZ, SameMath.Facing(way))) < 1e-6f);
            Assert.True(MathF.Abs(Vector3.Transform(Vector3.UnitX, SameMath.Facing(way)).Y) < 1e-6f);

            var (last, share) = (SameMath.Turn(new Vector3(y, z, x)), random.NextSingle());
            AssertNear(Quaternion.Slerp(last, turn, share), SameMath.Slerp(last, turn, share));
            AssertNear(Quaternion.Lerp(last, turn, share), SameMath.Lerp(last, turn, share));
        }
    }

    /// <summary>
    /// Compares the four components, so a quaternion and its negative count as different although
    /// they describe the same rotation.
    /// </summary>
    private static void AssertNear(Quaternion expected, Quaternion actual) =>
        Assert.True((expected - actual).Length() < 1e-6f, $"{expected} {actual}");
}
