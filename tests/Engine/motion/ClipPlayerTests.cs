namespace Engine.Tests;

public sealed class ClipPlayerTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly Node _unit = new("Unit");
    private readonly Node _arm;
    private readonly ClipPlayer _player;

    public ClipPlayerTests()
    {
        _arm = new Node("Arm", new Node("Body", _unit));
        _player = _unit.Add<ClipPlayer>();
    }

    public void Dispose() => _world.Dispose();

    /// <summary>A clip of 1 s that holds the arm at this height.</summary>
    private static Clip Pose(string name, float height, bool loops = true) => Clip.FromTracks(name, 1, 30, loops,
        [new ClipTrack("Body/Arm", "position", [new ClipKey(0, new Vector4(0, height, 0, 0))])]);

    private static Clip Move(string name, string path, string member, Vector4 from, Vector4 to, bool loops = false) =>
        Clip.FromTracks(name, 1, 10, loops, [new ClipTrack(path, member, [new ClipKey(0, from), new ClipKey(1, to)])]);

    private void Step(float seconds) => MotionLoop.Step(seconds);

    [Fact]
    public void A_clip_moves_position_rotation_and_scale_of_its_nodes()
    {
        var half = MathF.Sqrt(0.5f);
        _player.Clips =
        [
            Clip.FromTracks("Swing", 1, 30, false,
            [
                new ClipTrack("Body/Arm", "position", [new ClipKey(0, Vector4.Zero), new ClipKey(1, new Vector4(2, 4, 6, 0))]),
                new ClipTrack("Body/Arm", "rotation", [new ClipKey(0, Vector4.UnitW), new ClipKey(1, new Vector4(0, half, 0, half))]),
                new ClipTrack("Body", "scale", [new ClipKey(0, Vector4.One), new ClipKey(1, new Vector4(3, 1, 1, 0))]),
            ]),
        ];

        _player.Play("Swing");
        Step(0.5f);

        Assert.Equal(new Vector3(1, 2, 3), _arm.LocalPosition);
        Assert.Equal(45, _arm.LocalAngles.Y, 0.01f);
        Assert.Equal(new Vector3(2, 1, 1), _arm.Parent!.LocalScale);
    }
}
