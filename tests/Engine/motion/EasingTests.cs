/*
 * Compares the eases and the punch with values worked out by hand, and checks that each ease
 * starts at exactly 0, ends at exactly 1 and does not jump in between.
 */
namespace Engine.Tests;

public sealed class EasingTests
{
    /// <summary>
    /// InOutQuad is 2 * 0.25² = 0.125 in its first half and the mirrored 1 - 0.125 in its second. A
    /// value outside the enum, such as 99, counts as linear.
    /// </summary>
    [Theory]
    [InlineData(Ease.Linear, 0.25f, 0.25f)]
    [InlineData(Ease.InSine, 1 / 3f, 0.13397f)]   // 1 - cos 30°
    [InlineData(Ease.InQuad, 0.5f, 0.25f)]
    [InlineData(Ease.OutQuad, 0.5f, 0.75f)]
    [InlineData(Ease.InOutQuad, 0.25f, 0.125f)]
    [InlineData(Ease.InOutQuad, 0.75f, 0.875f)]
    [InlineData(Ease.OutCubic, 0.5f, 0.875f)]
    [InlineData(Ease.InExpo, 0.5f, 0.03125f)]     // 2 to the power of -5
    [InlineData(Ease.InBack, 0.5f, -0.0877f)]
    [InlineData(Ease.OutElastic, 0.15f, 1.35355f)] // the first swing beyond: 1 + 2 to the power of -1.5
    [InlineData(Ease.OutBounce, 0.5454f, 0.75f)]  // the top of the first bounce
    [InlineData((Ease)99, 0.25f, 0.25f)]
    public void An_ease_has_its_shape(Ease ease, float t, float expected) => Assert.Equal(expected, Easing.At(ease, t), 0.001f);

    [Fact]
    public void Every_ease_is_smooth_from_0_to_1()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0, Easing.At(ease, 0));
            Assert.Equal(1, Easing.At(ease, 1));
            // A change below 0.03 in a step of 0.001 allows steep eases, up to a slope of 30, but
            // no breaks.
            for (var t = 0f; t < 1; t += 0.001f)
                Assert.True(MathF.Abs(Easing.At(ease, t + 0.001f) - Easing.At(ease, t)) < 0.03f, $"{ease} jumps at {t}");
        }
    }

    [Fact]
    public void A_punch_swings_out_and_back_to_rest()
    {
        Assert.Equal((0, 0), (Easing.Punch(0, 10, 1), Easing.Punch(1, 10, 1)));
        // The swing shrinks as 1 - t, hence 0.95 at 0.05 and -0.85 at 0.15. With 0 as the last
        // argument there is no swing to the other side.
        Assert.Equal(0.95f, Easing.Punch(0.05f, 10, 1), 0.001f);
        Assert.Equal(-0.85f, Easing.Punch(0.15f, 10, 1), 0.001f);
        Assert.Equal(0, Easing.Punch(0.15f, 10, 0), 0.001f);
    }
}
