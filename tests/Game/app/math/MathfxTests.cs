using System.Numerics;

namespace Game.Tests;

public class MathfxTests
{
    [Theory]
    [InlineData(2.5f, 3)]
    [InlineData(-2.5f, -3)]
    [InlineData(-0.4f, 0)]
    public void Halves_round_away_from_zero(float value, int expected) => Assert.Equal(expected, Mathfx.Round(value));

    [Theory]
    [InlineData(350, 10, 360)]
    [InlineData(10, 350, 0)]
    [InlineData(10, 20, 15)]
    public void Angles_take_the_short_way_across_the_seam(float start, float end, float middle) =>
        Assert.Equal(middle, Mathfx.Clerp(start, end, 0.5f));

    [Fact]
    public void Height_does_not_count_on_the_ground_plane()
    {
        Vector3 low = new(0, 5, 0), high = new(3, -3, 4);

        Assert.Equal(5, Mathfx.Distance(low, high));
        Assert.Equal(25, Mathfx.SqrDistance(low, high));
        Assert.True(Mathfx.PositionEqual(low, new(0.1f, -3, 0.1001f)));
        Assert.False(Mathfx.PositionEqual(low, new(0.1002f, 5, 0)));
    }

    [Fact]
    public void The_nearest_point_lies_on_the_line_or_between_its_ends()
    {
        Vector3 start = default, end = new(10, 0, 0), point = new(-3, 0, 4);

        Assert.Equal(new(-3, 0, 0), Mathfx.NearestPoint(start, end, point));
        Assert.Equal(start, Mathfx.NearestPointStrict(start, end, point));
        Assert.Equal(end, Mathfx.NearestPointStrict(end, end, point));
    }

    [Theory]
    [InlineData(0, 0, 1, 2)] // ahead: half the length
    [InlineData(1, 0, 0, 1)] // sideways: half the width
    [InlineData(1, 0, 2, 2.236f)] // towards the corner
    public void The_edge_of_a_footprint_depends_on_the_direction(float x, float y, float z, float expected) =>
        Assert.Equal(expected, Mathfx.CalcSoleBoxColliderCenterBrim(2, 4, new(x, y, z), Vector3.UnitZ), 0.001f);

    [Theory]
    [InlineData(2, 0, false)] // touching
    [InlineData(1.99f, 0, true)]
    [InlineData(2.3f, 45, true)]
    [InlineData(2.5f, 45, false)]
    public void Turned_boxes_overlap_by_their_corners(float x, float turned, bool expected) =>
        Assert.Equal(expected, new OBB(default, 1, 1, 0).isCollision(new OBB(new(x, 0), 1, 1, turned)));

    // One lies along x, the other across it.
    [Theory]
    [InlineData(3.4f, 0, true)]
    [InlineData(3.6f, 0, false)]
    [InlineData(0, 3.4f, true)]
    [InlineData(0, 3.6f, false)]
    public void Long_boxes_overlap_within_their_lengths(float x, float y, bool expected) =>
        Assert.Equal(expected, new OBB(default, 3, 0.5f, 0).isCollision(new OBB(new(x, y), 3, 0.5f, 90)));

    [Fact]
    public void A_spline_begins_and_ends_at_its_outer_points()
    {
        Vector3[] points = [new(0, 0, 0), new(2, 0, 0), new(2, 0, 2)];

        Assert.Equal(points[0], Mathfx.BezierSpline(points, 0));
        Assert.Equal(points[2], Mathfx.BezierSpline(points, 1));
        Assert.Equal(new(1.75f, 0, 0.25f), Mathfx.BezierSpline(points, 0.5f));
        Assert.Equal(new(1, 0, 0), Mathfx.SmoothCurveDirection(points, 0.1f));
    }

    [Fact]
    public void Ranges_and_ways_without_a_length_give_numbers()
    {
        Assert.Equal((0, 1, 1), (Mathfx.SmoothStep(2, 3, 1), Mathfx.SmoothStep(4, 3, 1), Mathfx.SmoothStep(3, 3, 3)));
        Assert.Equal(Vector3.Zero, Mathfx.NodicalPos(Vector3.Zero, new(1e-25f, 0, 0), 2));
    }
}
