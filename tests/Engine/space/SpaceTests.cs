/*
 * Checks ray casts, sphere touches, blocked lines and bounds for the three kinds of volume. Each
 * test opens a TestWorld before it makes any node, since Space is called statically and is handed
 * no world. Make turns a text such as "box of 2, flat" into a node with a volume: the words before
 * the comma pick type and size, those after it a scale, turn or offset. Cast shortens
 * Space.CastRay to the volume hit or null.
 */
namespace Engine.Tests;

public sealed class SpaceTests
{
    private static readonly float Root2 = MathF.Sqrt(2);

    /// <summary>
    /// The volume's node stands at z = 5 and the ray runs from the origin along z, so the distance
    /// is 5 minus how far the volume reaches toward the ray. The sphere scaled by 2 gives 5 - 2 =
    /// 3, the box three times as deep 5 - 3 = 2. An upright capsule reaches 0.5, a lying one its
    /// half height of 2, and one twice as wide 0.5 x 2 = 1.
    /// </summary>
    [Theory]
    [InlineData("sphere of 1", 4)]
    [InlineData("sphere of 1, scaled by 2", 3)]
    [InlineData("box of 2", 4)]
    [InlineData("box of 2, turned by 45 degrees", 3.58579f)] // its edge is nearest: 5 - root 2
    [InlineData("box of 2, 1 to the right, turned by 90 degrees", 3)]
    [InlineData("box of 2, three times as deep", 2)]
    [InlineData("capsule of 0.5 and 4", 4.5f)]
    [InlineData("capsule of 0.5 and 4, lying", 3)]
    [InlineData("capsule of 0.5 and 4, twice as wide", 4)]
    public void A_ray_meets_turned_and_scaled_volumes(string form, float distance)
    {
        using var world = new TestWorld();
        var volume = Make(form, new Vector3(0, 0, 5));

        // The direction is 7 long on purpose: the distance must come out in units of the world,
        // not in multiples of the direction.
        Assert.True(Space.CastRay(new Ray(Vector3.Zero, new Vector3(0, 0, 7)), out var hit));

        Assert.Same(volume, hit.Volume);
        Assert.Equal(distance, hit.Distance, 4);
        Assert.Equal(distance, hit.Point.Z, 4);
    }

    /// <summary>
    /// At x = 0.70711 the unit sphere is root(1 - 0.5) = 0.70711 high, and its normal equals the
    /// point hit. The flat box has a scale of 0 in y, yet its normal must still point straight up
    /// with length 1.
    /// </summary>
    [Theory]
    [InlineData("sphere of 1", 0.70711f, 0.70711f, 0.70711f)] // where the ball slopes by 45 degrees
    [InlineData("box of 2", 0.5f, 1, 1)]
    [InlineData("box of 2, flat", 0.5f, 0, 1)]
    [InlineData("capsule of 0.5 and 4", 0, 2, 1)]
    public void A_ray_from_above_meets_the_top(string form, float x, float height, float normal)
    {
        using var world = new TestWorld();
        Make(form, Vector3.Zero);

        Assert.True(Space.CastRay(new Ray(new Vector3(x, 100, 0), -Vector3.UnitY), out var hit, 200));

        Assert.Equal(height, hit.Point.Y, 4);
        Assert.Equal(normal, hit.Normal.Y, 4);
        Assert.Equal(1, hit.Normal.Length(), 4);
    }

    /// <summary>
    /// The last three volumes enclose the origin, where the ray starts, and must all be passed
    /// over. The far sphere is made before the near box, so the order of making cannot give the
    /// right answer by chance.
    /// </summary>
    [Fact]
    public void The_nearest_counts_but_none_in_which_the_ray_starts()
    {
        using var world = new TestWorld();
        var far = Make("sphere of 1", new Vector3(0, 0, 9));
        var near = Make("box of 2", new Vector3(0, 0, 5));
        Make("capsule of 0.5 and 4", Vector3.Zero);
        Make("box of 2", Vector3.Zero);
        Make("sphere of 1", Vector3.Zero);
        var ray = new Ray(Vector3.Zero, Vector3.UnitZ);

        Assert.Same(near, Cast(ray));

        near.Enabled = false;
        Assert.Same(far, Cast(ray));
        // The far sphere's surface is met at 9 - 1 = 8, just beyond 7.9 and just within 8.1.
        Assert.Null(Cast(ray, length: 7.9f));
        Assert.Same(far, Cast(ray, length: 8.1f));

        far.Node.Active = false;
        Assert.Null(Cast(ray));
        // A direction of zero length must count as a miss.
        Assert.Null(Cast(new Ray(Vector3.Zero, Vector3.Zero)));
    }

    [Theory]
    [InlineData(3, 6, 9)]
    [InlineData(9, 6, 3)]
    [InlineData(6, 3, 9)]
    public void The_nearest_counts_whichever_was_made_first(float first, float second, float third)
    {
        using var world = new TestWorld();
        foreach (var height in (float[])[first, second, third])
            Make("sphere of 1", new Vector3(0, -height, 0));

        Assert.Equal(-3, Cast(new Ray(Vector3.Zero, -Vector3.UnitY))!.Node.Position.Y);
    }

    /// <summary>
    /// The mask holds one bit per layer, so 1 &lt;&lt; 9 lets the sphere on layer 9 through and the
    /// inverted mask shuts out only that layer. The first cast also shows that triggers are hit
    /// unless the caller declines them.
    /// </summary>
    [Fact]
    public void Layers_and_triggers_are_sorted_out()
    {
        using var world = new TestWorld();
        var volume = Make("sphere of 1", new Vector3(0, 0, 5));
        volume.Node.Layer = 9;
        volume.IsTrigger = true;
        var ray = new Ray(Vector3.Zero, Vector3.UnitZ);

        Assert.True(Space.CastRay(ray, out _, layers: 1 << 9));
        Assert.False(Space.CastRay(ray, out _, layers: ~(1 << 9)));
        Assert.False(Space.CastRay(ray, out _, triggers: false));

        volume.Node.Layer = 2; // "IgnoreRays"
        Assert.False(Space.CastRay(ray, out _));
    }

    /// <summary>
    /// Bounds are read right after each change, with no frame between, so a move of the parent
    /// counts as much as a change of the volume itself. They hold a center and half sizes: a size
    /// of (4, 2, 2) gives (2, 1, 1).
    /// </summary>
    [Fact]
    public void Moves_and_new_sizes_are_seen_at_once()
    {
        using var world = new TestWorld();
        var parent = new Node("Parent");
        var volume = (BoxVolume)Make("box of 2", Vector3.Zero);
        volume.Node.SetParent(parent);
        Assert.Equal(new Bounds(Vector3.Zero, Vector3.One), volume.Bounds);

        parent.Position = new Vector3(3, 0, 0);
        volume.Size = new Vector3(4, 2, 2);
        Assert.Equal(new Bounds(new Vector3(3, 0, 0), new Vector3(2, 1, 1)), volume.Bounds);

        volume.Center = new Vector3(0, 5, 0);
        // The offset of 5 lies on the axis of this turn, so the center stays at (3, 5, 0) while
        // the extents grow.
        volume.Node.LocalAngles = new Vector3(0, 45, 0);
        Assert.Equal(new Vector3(3, 5, 0), volume.Bounds.Center);
        Assert.Equal(3 / Root2, volume.Bounds.Extents.X, 4); // (2 + 1) of a half diagonal
        Assert.Equal(1, volume.Bounds.Extents.Y, 4);
    }

    /// <summary>
    /// The probe has a radius of 1, so it touches when its middle is less than 1 from the volume.
    /// For the capsule the round ends are centered at 2 - 0.5 = 1.5 up, and the limit from there is
    /// 0.5 + 1 = 1.5.
    /// </summary>
    [Theory]
    [InlineData("sphere of 1", 0, 0, 1.9f, true)]
    [InlineData("sphere of 1", 0, 0, 2.1f, false)]
    [InlineData("box of 2", 1.6f, 0, 1.6f, true)] // 0.85 from the edge
    [InlineData("box of 2", 1.8f, 0, 1.8f, false)] // 1.13 from it
    [InlineData("capsule of 0.5 and 4", 1.4f, 1.5f, 0, true)]
    [InlineData("capsule of 0.5 and 4", 1.4f, 2.2f, 0, false)] // 1.57 from the upper round end's middle
    public void A_sphere_touches_what_is_near(string form, float x, float y, float z, bool touches)
    {
        using var world = new TestWorld();
        Make(form, Vector3.Zero);

        Assert.Equal(touches, Space.TouchesSphere(new Vector3(x, y, z), 1, Layers.ForRays));
        Assert.False(Space.TouchesSphere(new Vector3(x, y, z), 1, 1 << 7));
    }

    /// <summary>
    /// The third box moves to the place of the disabled second one, while the first has gone and
    /// come back. Each ray must then report the volume that stands there now.
    /// </summary>
    [Fact]
    public void When_volumes_come_and_go_the_others_are_found_where_they_stand()
    {
        using var world = new TestWorld();
        var row = Enumerable.Range(0, 3).Select(i => Make("box of 2", new Vector3(10 * i, 0, 0))).ToArray();
        Assert.Equal(row, FromAbove());

        row[0].Enabled = false;
        Assert.Equal([null, row[1], row[2]], FromAbove());

        row[0].Enabled = true;
        row[1].Enabled = false;
        row[2].Node.Position = new Vector3(10, 0, 0);
        Assert.Equal([row[0], row[2], null], FromAbove());

        static Volume?[] FromAbove() =>
            [.. Enumerable.Range(0, 3).Select(i => Cast(new Ray(new Vector3(10 * i, 5, 0), -Vector3.UnitY), 9))];
    }

    /// <summary>
    /// The box spans z from 4 to 6: a line to 5 enters it, one to 3.9 ends short of it.
    /// </summary>
    [Fact]
    public void A_line_is_blocked_between_its_ends_only()
    {
        using var world = new TestWorld();
        Make("box of 2", new Vector3(0, 0, 5));

        Assert.True(Space.IsBlocked(Vector3.Zero, new Vector3(0, 0, 5), 1));
        Assert.False(Space.IsBlocked(Vector3.Zero, new Vector3(0, 0, 3.9f), 1));
        Assert.False(Space.IsBlocked(new Vector3(0, 0, 5), Vector3.Zero, 1)); // it starts inside
        Assert.False(Space.IsBlocked(Vector3.Zero, Vector3.Zero, 1));
    }

    private static Volume? Cast(Ray ray, float length = float.PositiveInfinity) =>
        Space.CastRay(ray, out var hit, length) ? hit.Volume : null;

    private static Volume Make(string form, Vector3 position)
    {
        var node = new Node(form) { Position = position };
        var type = form switch
        {
            _ when form.StartsWith("sphere") => "SphereVolume",
            _ when form.StartsWith("box") => "BoxVolume",
            _ => "CapsuleVolume",
        };
        var volume = (Volume)node.Add(type)!;
        switch (volume)
        {
            // Sizes are fixed by type; the numbers in the text are not read, so "sphere of 3"
            // would still get a radius of 1.
            case SphereVolume sphere: sphere.Radius = 1; break;
            case BoxVolume box: box.Size = new Vector3(2); break;
            case CapsuleVolume capsule: (capsule.Radius, capsule.Height) = (0.5f, 4); break;
        }

        // Only the first comma splits the text, so the rest may hold another one. The words must
        // match a case exactly: others are passed over silently and leave the volume plain.
        switch (form.Contains(',') ? form[(form.IndexOf(',') + 2)..] : "")
        {
            case "scaled by 2": node.LocalScale = new Vector3(2); break;
            case "turned by 45 degrees": node.Angles = new Vector3(0, 45, 0); break;
            case "1 to the right, turned by 90 degrees": // its right is then -z
                volume.Center = Vector3.UnitX;
                node.Angles = new Vector3(0, 90, 0);
                break;
            case "flat": node.LocalScale = new Vector3(1, 0, 1); break;
            case "three times as deep": node.LocalScale = new Vector3(1, 1, 3); break;
            case "lying": node.Angles = new Vector3(90, 0, 0); break;
            case "twice as wide": node.LocalScale = new Vector3(2, 1, 2); break;
        }

        return volume;
    }
}
