/*
 * Checks the components that turn events into sounds: starting, enabling, clicks, collisions and
 * calls from scripts. The tests build nodes with steady sounds of different levels, or take Shot
 * objects from the pool through Shoot, and tell from the played samples which sound won. Clips and
 * sets named in files load while frames run, so those tests wait with RunUntil before they
 * compare. Shoot gathers the objects it is given in _objects, which the pool tests then examine.
 */
namespace Game.Tests;

public sealed class SoundTriggerTests : SoundTest
{
    private const float Exact = 0.0002f;

    private readonly List<Node> _objects = []; // of the pool

    protected override void AddFiles()
    {
        base.AddFiles();
        Add("audio/audioprefab/shot.json", """
            { "name": "Shot", "components": [ { "type": "SoundSource" },
                { "type": "EventSound", "soundClassList": [ { "eventType": "Enable", "clipName": "shot.wav", "clipPath": "shot.wav",
                    "autoRelease": true, "releaseWithTargetDestroy": true } ] } ] }
            """);
        AddClip("shot", 0.1f, seconds: 1);
        Add("others/audiodata/steps.json", """
            { "type": "AudioData", "soundClassList": [
                { "clipName": "left", "clipPath": "left.wav", "is2D": true },
                { "clipName": "right", "clipPath": "right.wav", "is2D": true } ] }
            """);
        Add("others/audiodata/voice.json", """
            { "type": "AudioData", "soundClassList": [ { "clipName": "left", "clipPath": "left.wav", "is2D": true } ] }
            """); // a set of its own: who names a clip writes it into the set
        // Long clips, so that silence after a node is switched off comes from the switch and not
        // from the clip's end.
        AddClip("left", 0.1f, seconds: 5);
        AddClip("right", 0.2f, seconds: 5);
    }

    public override void Dispose()
    {
        GameSetting.Instance.PauseSound = false;
        base.Dispose();
    }

    private static SoundClass Sound(SoundEventType on, float level)
    {
        var sound = Steady(level);
        sound.eventType = on;
        return sound;
    }

    /// <summary>
    /// The pool may answer later, so target and name are set in the callback. The unit's name tells
    /// the objects apart afterwards.
    /// </summary>
    private void Shoot(Node? unit = null)
    {
        NewPool.AudioPrefab!.BuildObj("Shot", (made, _, _) =>
        {
            _objects.Add((Node)made!);
            ((Node)made!).Get<AudioBase>()!.SetTarget(unit);
            made!.Name = unit?.Name ?? "Shot";
        }, null);
    }

    /// <summary>
    /// Sums of 0.1, 0.2 and 0.4 differ from each single level, so two sounds at once would be
    /// noticed: Start with Enable would give 0.3. Switching the node on again raises Enable but not
    /// Start.
    /// </summary>
    [Fact]
    public void Objects_sound_when_they_start_are_enabled_and_clicked()
    {
        // Inactive until its list is set, since being switched on is itself an event.
        var node = new Node("Button") { Active = false };
        Track(node).Add<Button>();
        node.Add<EventSound>().soundClassList =
            [Sound(SoundEventType.Start, 0.1f), Sound(SoundEventType.Enable, 0.2f), Sound(SoundEventType.ButtonClick, 0.4f)];

        // The second sound of an object takes the place of the first.
        node.Active = true;
        Assert.Equal(0.2f, Heard, Exact);

        node.Get<Button>()!.Clicked.Raise(node.Get<Button>()!);
        Assert.Equal(0.4f, Heard, Exact);

        node.Active = false;
        node.Active = true;
        Assert.Equal(0.2f, Heard, Exact);
    }

    /// <summary>
    /// Both spheres have radius 1 and start at the same place, so they touch at once; at x = 3 the
    /// centres are further apart than 1 + 1. TriggerEnter is listed to show that solid contact does
    /// not raise it.
    /// </summary>
    [Fact]
    public void Objects_sound_when_solid_things_meet_them_and_part()
    {
        var ball = Track(new Node("Ball"));
        ball.Add<Body>();
        ball.Add<SphereVolume>().Radius = 1;
        ball.Add<EventSound>().soundClassList =
            [Sound(SoundEventType.CollisionEnter, 0.1f), Sound(SoundEventType.CollisionExit, 0.2f), Sound(SoundEventType.TriggerEnter, 0.4f)];
        Track(new Node("Wall")).Add<SphereVolume>().Radius = 1;

        Frame();
        Assert.Equal(0.1f, Heard, Exact);

        ball.Position = new Vector3(3, 0, 0);
        Frame();
        Assert.Equal(0.2f, Heard, Exact);
    }

    [Fact]
    public void Sound_objects_are_back_in_their_pool_after_thirty_shots()
    {
        for (var i = 0; i < 30; i++)
        {
            Shoot();
            Frame(i % 3); // some are more than the clip allows
        }

        // The count is needed too, since no object may be active before the first callback either.
        RunUntil(() => _objects.Count == 30 && NewPool.AudioPrefab!.ActiveCount == 0);

        Assert.All(_objects, made => Assert.False(made.Exists() && made.Active));
        Assert.Equal(0, AudioPoolOptimizer.CountOfClipNameAudioSources("shot.wav"));
    }

    /// <summary>
    /// The first shot leaves one object in the pool for the second to take, which is why changing
    /// its clip name affects the next shot. The missing clip also logs an error, which the test has
    /// to expect; muting does not.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_sound_object_that_cannot_sound_goes_back_to_its_pool(bool isMuted)
    {
        Shoot();
        RunUntil(() => NewPool.AudioPrefab!.PoolCount == 1);
        if (isMuted)
            Audio.PauseSound(true);
        else
            _objects[0].Get<EventSound>()!.soundClassList[0].clipName = "missing";

        Shoot();
        RunUntil(() => NewPool.AudioPrefab!.PoolCount == 1);

        Assert.Equal(0, NewPool.AudioPrefab!.ActiveCount);
        if (!isMuted)
            ExpectError("missing.bundle");
    }

    [Fact]
    public void A_sound_ends_with_its_unit_alone()
    {
        var (one, other) = (Track(new Node("One")), Track(new Node("Other")));
        Shoot(one);
        Shoot(other);
        // Both shots must be playing before one unit is switched off; Single below then fails
        // unless exactly one object is still active.
        RunUntil(() => AudioPoolOptimizer.CountOfClipNameAudioSources("shot.wav") == 2);

        one.Active = false;
        Frame(3);

        Assert.Equal("Other", _objects.Single(made => made.Active).Name);
    }

    [Fact]
    public void Looking_for_the_sound_of_an_event_makes_no_garbage()
    {
        var node = Track(new Node("Unit") { Active = false });
        var (sets, groups) = (node.Add<PlaySoundEvent>(), node.Add<EventSoundMultiple>());
        // The lists hold Custom alone, so PointerEnter is looked for and not found, which leaves
        // just the search to be measured.
        sets.audioClassList = [new AudioClass { eventType = SoundEventType.Custom }];
        groups.soundClassGroupList = [new SoundClassGroup { eventType = SoundEventType.Custom }];

        BytesOfOneEvent(); // warms up
        Assert.Equal(0, BytesOfOneEvent());

        long BytesOfOneEvent()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            sets.PlaySound(SoundEventType.PointerEnter);
            groups.PlaySound(SoundEventType.PointerEnter);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
    }

    /// <summary>
    /// Both events name the same set and move through it together: Custom plays left, Click goes on
    /// to right, and the next Custom comes round to left.
    /// </summary>
    [Fact]
    public void A_set_answers_its_events_in_order()
    {
        var node = new Node("Unit") { Active = false };
        var sounds = Track(node).Add<PlaySoundEvent>();
        sounds.audioClassList =
        [
            new AudioClass { eventType = SoundEventType.Custom, audioPrefabName = "Steps", audioCloseStop = true },
            new AudioClass { eventType = SoundEventType.Click, audioPrefabName = "Steps" },
        ];
        node.Active = true;

        sounds.PlayCustom();
        RunUntil(() => Heard > 0);
        Assert.Equal(0.1f, Heard, Exact);

        sounds.PlaySound(SoundEventType.Click);
        // The first clip may still be heard at 0.1, so waiting for more than 0 would end too
        // early.
        RunUntil(() => Heard > 0.15f);
        Assert.Equal(0.2f, Heard, Exact);

        sounds.PlayCustom();
        Assert.Equal(0.1f, Heard, Exact);

        node.Active = false;
        Assert.Equal(0, Heard);
    }

    /// <summary>
    /// Of two sounds, index 1 is the second, and index 2 passes the end and gives the first. Drop
    /// has no group and stays silent.
    /// </summary>
    [Theory]
    [InlineData(1, 0.2f)]
    [InlineData(2, 0.1f)] // round the end
    public void A_group_answers_its_own_event_with_the_chosen_sound(int index, float level)
    {
        var sounds = Track(new Node("Card")).Add<EventSoundMultiple>();
        sounds.soundClassGroupList =
            [new SoundClassGroup { eventType = SoundEventType.Custom, playIndex = index, SoundClassList = [Steady(0.1f), Steady(0.2f)] }];

        sounds.PlaySound(SoundEventType.Drop);
        Assert.Equal(0, Heard);

        sounds.PlayCustom();
        Assert.Equal(level, Heard, Exact);
    }

    /// <summary>
    /// The set Voice lists left, at 0.1, so hearing 0.2 shows that right took its place.
    /// </summary>
    [Fact]
    public void A_script_names_the_clip_that_plays_in_place_of_the_first_of_a_set()
    {
        var sounds = Track(new Node("Voice")).Add<PlayCustomAudio>();
        sounds.audioClassList = [new AudioClass { eventType = SoundEventType.Custom, audioPrefabName = "Voice" }];

        sounds.PlayCustomWithAudio("right");
        RunUntil(() => Heard > 0);

        Assert.Equal(0.2f, Heard, Exact);
    }

    [Fact]
    public void A_missing_set_or_sound_is_named()
    {
        var trigger = Track(new Node("Door")).Add<PlaySoundEvent>();

        trigger.Play(null);
        trigger.Play(new AudioData { soundClassList = [null!] });

        ExpectError("audioData is null  Door");
        ExpectError("soundClass is null Door");
    }
}
