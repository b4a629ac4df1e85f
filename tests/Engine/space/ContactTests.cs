/*
 * Moves simple volumes about in a TestWorld and checks which contacts and collisions are reported,
 * to whom and in what order. Make builds a node with a volume, a Feeler and usually a Body, and
 * Step runs one frame and returns the notes that the listeners wrote during it. All listeners made
 * here share one list, so the order between nodes can be checked as well. What Step returns
 * depends on the steps before it, since a pair begins, then stays, then ends.
 */
namespace Engine.Tests;

public sealed class ContactTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly List<string> _heard = [];

    public void Dispose() => _world.Dispose();

    [Theory]
    [InlineData("sphere", "sphere", 0, 2)]
    [InlineData("sphere", "box", 0, 2)]
    [InlineData("capsule", "capsule", 0, 1)]
    [InlineData("capsule", "lying capsule", 0, 2.5f)]
    [InlineData("box", "capsule", 2.4f, 1.5f)] // only its lowest part is beside the box
    [InlineData("box", "lying capsule", 0, 3)]
    [InlineData("box", "box", 0, 2)]
    [InlineData("box", "turned box", 0, 2.414f)]
    [InlineData("turned box", "sphere", 0, 2.414f)]
    public void Volumes_touch_where_their_surfaces_meet(string first, string second, float height, float distance)
    {
        Make("A", first);
        var other = Make("B", second).Node;

        other.Position = new Vector3(distance + 0.02f, height, 0);
        Assert.Empty(Step());

        // Each pair is tried 0.02 on both sides of the distance where it should touch. A box
        // turned by 45 degrees reaches out to its corner, so 1 + 1.414 = 2.414, and a lying
        // capsule reaches 2, half its height of 4. The capsule at 2.4 has the centre of its lower
        // end at 0.9, just beside the box, hence 1 + 0.5 = 1.5.
        other.Position = new Vector3(distance - 0.02f, height, 0);
        Assert.Equal(["A began B", "B began A"], Step());
    }

    [Fact]
    public void A_contact_begins_stays_and_ends_for_both_in_the_order_of_their_making()
    {
        var carrier = new Node("Carrier");
        Make("A", "sphere", hasBody: false).Node.Position = new Vector3(-1.5f, 0, 0);
        // B is moved only through its parent, so the contacts must follow its place in the world
        // and not its own unchanged Position.
        Make("B", "sphere").Node.SetParent(carrier);
        Make("C", "sphere", hasBody: false).Node.Position = new Vector3(1.5f, 0, 0);

        // Neighbours are 1.5 apart, less than the two radii together, while A and C are 3 apart
        // and don't touch. For each pair the volume made first is told first.
        Assert.Equal(["A began B", "B began A", "B began C", "C began B"], Step());

        carrier.Position = new Vector3(3, 0, 0);
        Assert.Equal(["A ended B", "B ended A", "B stayed C", "C stayed B"], Step());

        carrier.Position = new Vector3(128, 0, 0); // shares its cells with the place where it began
        Assert.Equal(["B ended C", "C ended B"], Step());
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void A_contact_needs_a_trigger_and_a_body(bool isTrigger, bool hasBody)
    {
        Make("A", "sphere", hasBody).IsTrigger = isTrigger;
        Make("B", "sphere", hasBody).IsTrigger = isTrigger;

        // The two cases leave out the body or the trigger on both sides, though the spheres lie at
        // the same place.
        Assert.Empty(Step());
    }

    [Theory]
    [InlineData("Walker")]
    [InlineData("Floor")]
    public void Nothing_touches_a_layer_that_it_ignores(string ignoring)
    {
        Volume[] both = [Make("Floor", "box", hasBody: false), Make("Walker", "sphere")];
        both[0].Node.Layer = 6;
        both[1].Node.Layer = 7;
        Assert.Equal(["Floor began Walker", "Walker began Floor"], Step());

        // One bit stands for one layer: Floor is on 6 and Walker on 7. It is enough that one of
        // the two ignores the other.
        Array.Find(both, volume => volume.Name == ignoring)!.IgnoredLayers = ignoring == "Floor" ? 1 << 7 : 1 << 6;
        Assert.Equal(["Floor ended Walker", "Walker ended Floor"], Step());
        // The end is told once, and after that the pair is silent.
        Assert.Empty(Step());
    }

    [Fact]
    public void Solid_things_collide_for_a_node_that_listens()
    {
        var wall = Make("Wall", "sphere", hasBody: false);
        var ball = Make("Ball", "sphere");
        wall.IsTrigger = ball.IsTrigger = false;
        // The Feelers on both nodes hear nothing here, since they listen for contacts and neither
        // volume is a trigger.
        Assert.Empty(Step());

        ball.Node.Add<Bumper>().Heard = _heard;
        // The spheres overlapped before the listener came, yet it first hears of a beginning. The
        // wall has no Bumper, so only the ball reports.
        Assert.Equal(["Ball hit Wall"], Step());
        Assert.Equal(["Ball pressed Wall"], Step());

        ball.Node.Position = new Vector3(3, 0, 0);
        Assert.Equal(["Ball left Wall"], Step());

        ball.Node.Position = Vector3.Zero;
        wall.IsTrigger = true;
        // Once one of the two is a trigger, the same overlap goes to the Feelers as a contact and
        // the Bumper hears nothing.
        Assert.Equal(["Wall began Ball", "Ball began Wall"], Step());
    }

    [Fact]
    public void Contacts_come_and_go_with_the_body_whether_it_is_older_than_the_volume_or_younger()
    {
        var volume = Make("A", "sphere");
        var body = volume.Node.Get<Body>()!;
        Make("B", "sphere", hasBody: false);
        Assert.Equal(["A began B", "B began A"], Step());

        body.Enabled = false;
        Assert.Equal(["A ended B", "B ended A"], Step());

        volume.DestroyNow();
        body.Enabled = true;
        // The body is back, but its volume is destroyed, and a body alone touches nothing.
        Assert.Empty(Step());

        body.Node.Add<SphereVolume>().Radius = 1;
        // The new volume is younger than B, so B is now told first, the reverse of the first step.
        Assert.Equal(["B began A", "A began B"], Step());
    }

    [Fact]
    public void A_bullet_that_is_used_up_hits_nobody_else_and_its_next_life_begins_anew()
    {
        var bullet = Make("Bullet", "sphere").Node;
        Make("A", "sphere", hasBody: false);
        Make("B", "sphere", hasBody: false);
        // Runs inside the bullet's first ContactBegan, in the middle of the step. A is then not
        // told of the contact, and B is left out altogether.
        bullet.Get<Feeler>()!.Then = () => bullet.Active = false;

        Assert.Equal(["Bullet began A"], Step());

        bullet.Get<Feeler>()!.Then = null;
        bullet.Active = true;
        // Contacts of the earlier life are forgotten: both pairs begin, and none stays or ends.
        Assert.Equal(["Bullet began A", "A began Bullet", "Bullet began B", "B began Bullet"], Step());

        bullet.DestroyNow();
        // A destroyed volume leaves without a last message to those it touched.
        Assert.Empty(Step());
    }

    private string[] Step()
    {
        // Cleared first, so that the result holds the notes of this one frame.
        _heard.Clear();
        _world.Frame();
        return [.. _heard];
    }

    /// <summary>Spheres and boxes are 2 across, capsules 1 by 4.</summary>
    private Volume Make(string name, string form, bool hasBody = true)
    {
        var node = new Node(name) { Angles = new Vector3(0, form.Contains("turned") ? 45 : 0, form.Contains("lying") ? 90 : 0) };
        // The forms are told apart by words in the text, and what is neither sphere nor box
        // becomes a capsule. The last condition is true for any result and only gives the capsule
        // a name.
        if (form.Contains("sphere"))
            node.Add<SphereVolume>().Radius = 1;
        else if (form.Contains("box"))
            node.Add<BoxVolume>().Size = new Vector3(2);
        else if (node.Add<CapsuleVolume>() is var capsule)
            (capsule.Radius, capsule.Height) = (0.5f, 4);

        if (hasBody)
            node.Add<Body>();

        node.Add<Feeler>().Heard = _heard;
        // Set for each volume made here. Tests of solid things turn it off again.
        node.Get<Volume>()!.IsTrigger = true;
        return node.Get<Volume>()!;
    }

    /// <summary>
    /// Hears collisions between solid volumes, which a Feeler does not.
    /// </summary>
    private sealed class Bumper : Component, ICollisions
    {
        public List<string> Heard { get; set; } = [];

        public void CollisionBegan(Volume other) => Heard.Add($"{Name} hit {other.Name}");

        public void CollisionStayed(Volume other) => Heard.Add($"{Name} pressed {other.Name}");

        public void CollisionEnded(Volume other) => Heard.Add($"{Name} left {other.Name}");
    }

    private sealed class Feeler : Component, IContacts
    {
        public List<string> Heard { get; set; } = [];

        /// <summary>
        /// Lets a test change the world from within a callback, while the step is still telling
        /// others.
        /// </summary>
        public Action? Then { get; set; }

        public void ContactBegan(Volume other) => Note("began", other);

        public void ContactStayed(Volume other) => Note("stayed", other);

        public void ContactEnded(Volume other) => Note("ended", other);

        private void Note(string what, Volume other)
        {
            // Noted before Then runs, so the contact that sets off the change is itself in the
            // list.
            Heard.Add($"{Name} {what} {other.Name}");
            Then?.Invoke();
        }
    }
}
