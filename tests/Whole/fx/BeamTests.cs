/*
 * Checks where beams end, how they wobble and play their pictures, and how a weapon's trail obeys
 * the events of clips. Beam builds each BeamEx on an inactive node and activates it only after the
 * test's settings are made, so that its first life already sees them. The tests then cast the ray
 * or run frames and read the impact node or the line's points and texture.
 */
namespace Whole.Tests;

public sealed class BeamTests : EffectsOnMeadow
{
    private const int Lighthouse = 134;

    [Fact]
    public void The_beam_of_a_lighthouse_follows_its_foe()
    {
        var bear = Standing(1, Bear, 0, -3);
        Battle.Spawn(0, Lighthouse, 0, 3);
        Until(() => Shown("Beam/Impact") is not null, "the beam", 5);

        // The foe is moved after the beam has struck, so an impact that was placed only once would
        // stay behind.
        bear.Position = new Vector3(2, 0, -2);
        Frame(2);

        AssertNear(bear.HitPosObj!.Position, Shown("Beam/Impact")!.Position);
    }

    // Friends stand at 4 m and foes at 8 m; both are 0.35 m thick.
    [Theory]
    [InlineData(BeamEx.Releationship.Allied, "Player", 3.65f - 0.5f)]
    [InlineData(BeamEx.Releationship.Opposed, "Player", 7.65f - 0.5f)]
    [InlineData(BeamEx.Releationship.Opposed, "Monster", 3.65f - 0.5f)]
    [InlineData(BeamEx.Releationship.Both, "Default", 3.65f - 0.5f)]
    [InlineData(BeamEx.Releationship.Opposed, "Default", 12)]
    public void A_ray_meets_whom_it_is_meant_for(BeamEx.Releationship relation, string layer, float impact)
    {
        Standing(0, Pikeman, 0, 4);
        Standing(1, Pikeman, 0, 8);
        // The impact lies 0.5 m before the body: 4 - 0.35 - 0.5 = 3.15 for the nearer pikeman. A
        // ray that meets nobody ends at its full 12 m without this step back.
        var beam = Beam(beam => (beam.RaycastRelationship, beam.MaxBeamLength) = (relation, 12));
        beam.Node.Layer = Layers.Number(layer);

        beam.Raycast();

        AssertNear(new(0, 0.7f, impact), beam.rayImpact!.Position);
    }

    [Theory]
    [InlineData(12.5f, 5)]
    [InlineData(4, 2)]
    public void A_wobble_has_points_by_the_length(float length, int points)
    {
        // The counts fit one point for each begun stretch of 4 and one more: 12.5 gives 4 + 1 = 5,
        // and 4 gives 1 + 1 = 2.
        var beam = Beam(beam => (beam.Oscillate, beam.OscillatePoints, beam.MaxBeamLength) = (true, 4, length));

        beam.Raycast();
        Frame(3);

        Assert.Equal(points, beam.Node.Get<LineDrawable>()!.PointCount);
    }

    [Fact]
    public void Frames_run_once_in_every_life_and_rest_in_a_pause()
    {
        Texture[] frames = [new(1, 1) { Name = "a" }, new(1, 1) { Name = "b" }, new(1, 1) { Name = "c" }];
        var beam = Beam(beam => (beam.BeamFrames, beam.FrameLoop, beam.FrameStep) = (frames, false, 0.05f));
        Assert.Equal("abbcc--", Watch(7));

        // Switching the node off and on starts a new life. In the pause it stays at the first
        // picture, and the whole sequence is still to come afterwards.
        beam.Node.Active = false;
        beam.Node.Active = true;
        Battle.Room.ChangeTimeScale(0);
        Assert.Equal("aaa", Watch(3));

        Battle.Room.ChangeTimeScale(1);
        Assert.Equal("abbcc--", Watch(7));

        // Writes one letter for each frame; "-" is the texture of the shared material, seen again
        // when the pictures have run out.
        string Watch(int count) => string.Concat(Enumerable.Range(0, count).Select(_ =>
        {
            Frame();
            return beam.Node.Get<LineDrawable>()!.Own!.MainTexture!.Name;
        }));
    }

    [Fact]
    public void A_trail_of_a_weapon_ends_by_its_own_clip_and_clips_call_nothing_else()
    {
        var weapon = new Node("Sword").Add<Weapon>();
        IClipEvents events = weapon;

        events.ClipEvent("ActivateTrail", "Attack");
        // "Run" did not start the trail, so it must not end it either.
        events.ClipEvent("DeactivateTrail", "Run");
        events.ClipEvent("DestroyNow", null);
        Assert.Equal((true, "Attack", true), (weapon._trailActivate, weapon._trailAnimName, weapon.Exists()));

        weapon.StopTrailSmoothly(1, "Attack");
        Assert.Equal((false, ""), (weapon._trailActivate, weapon._trailAnimName));
        weapon.Node.Destroy();
    }

    private BeamEx Beam(Action<BeamEx> setUp)
    {
        _ = Battle;
        var node = new Node("Beam") { Active = false, Position = new(0, 0.7f, 0) };
        node.Add<LineDrawable>().Shared = new Material(Shader.Grey) { MainTexture = new Texture(1, 1) { Name = "-" } };
        var beam = node.Add<BeamEx>();
        beam.rayImpact = new Node("Impact", node);
        setUp(beam);
        node.Active = true;
        return beam;
    }
}
