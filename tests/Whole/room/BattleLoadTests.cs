/*
 * Loads battles through the real scene manager and checks what the player and the server get to
 * know when the load succeeds, fails or is called off. Load creates a room, starts its scene and
 * collects the reported progress, and the tests wait for a value in that list to step in at a
 * chosen moment. Expected errors have to be taken out with ExpectErrors or ExpectFailure. Each
 * test ends by leaving for the city, so that the next one does not begin in a half-loaded battle.
 */
namespace Whole.Tests;

public sealed class BattleLoadTests : RoomTest
{
    private readonly List<float> _progress = [];
    private Scene? _scene;

    public override void Dispose()
    {
        _scene?.LoadProgressHandler -= _progress.Add;
        // Leave waits and can fail; the base class has to clean up even then.
        try
        {
            Leave();
        }
        finally
        {
            base.Dispose();
        }
    }

    [Fact]
    public void The_server_is_told_once_and_the_loading_screen_waits_for_it()
    {
        var record = Record(localPlayer: 1);
        record.AddCardId(106, 106); // calls geese
        record.AddCardId(133, 133); // produces pikemen
        record.AddCardId(141, -1);
        var room = Load(record);

        Until(() => room.IsLoadCompleted, "the stage");
        // Without an answer from the server the loading screen must still be there after 70 s, and
        // the message must not have been repeated.
        Run(70);
        Assert.Single(SentAs(10002));
        Assert.NotNull(Scenes.First<LoadingScene>());
        Assert.NotEmpty(_progress);
        // Progress may stand still but not go back. It is rounded to four places so that the noise
        // of float sums does not count as a step back.
        Assert.Equal(_progress.Select(Rounded).Order(), _progress.Select(Rounded));
        Assert.All(["goose_girl", "goose", "pikeman", "SkillCaster"],
            unit => Assert.True(NewPool.Npc!.IsPreLoadComplete(unit), unit));
        Assert.True(NewPool.Bullet!.IsPreLoadComplete("Bullet_Sphere_Mesh"));

        // CombatStatusInit comes before and after PrepareCombat, yet up to the battle only one
        // more message may go out, which makes two.
        room.CombatStatusInit();
        room.PrepareCombat();
        room.CombatStatusInit();
        Until(() => HeadlessGame.IsIn(SceneType.Battle), "the battle");

        Assert.Equal(2, SentAs(10002).Count);
        Assert.Equal("UIBattleScene", ((BattleScene)_scene!).UIBattleScene!.Name);
        Assert.Equal(ZoomCam.Instance!.rightPosition, ZoomCam.Instance.Node.Position);
        Assert.NotNull(Scenes.FindTagged(CGameObjectTag.TagHeatDistortionCheap));

        static float Rounded(float progress) => MathF.Round(progress, 4);
    }

    [Fact]
    public void A_battle_that_ends_while_it_loads_is_shown_without_a_word_to_the_server()
    {
        var room = Load(Record());
        // This value is reported exactly as the load passes it, so the combat ends in the middle
        // of loading.
        Until(() => _progress.Contains(0.15f), "the load");

        room.EndCombat();
        Until(() => HeadlessGame.IsIn(SceneType.Battle), "the battle");

        Assert.Empty(SentAs(10002));
    }

    [Fact]
    public void What_cannot_be_preloaded_holds_nothing_up()
    {
        // Card 101 now names a prefab and a picture that do not exist.
        Own.Row("npcdata", 101, like: 101, ("PrefabName", "nobody"), ("NpcIcon", "nothing"));
        var record = Record();
        record.AddCardId(101, 101);
        record.AddCardId(7777, 7777);
        var room = Load(record);

        // Less than the ten seconds after which a silent preload is given up, so a failed one must
        // have been counted as answered.
        Until(() => room.IsLoadCompleted, "the stage", seconds: 9);

        ExpectErrors("Preload prefab failed, asset name: nobody");

        Leave(); // the city wants all pictures, too
        ExpectErrors("nothing.bundle");
    }

    [Fact]
    public void A_preload_that_never_answers_is_left_after_ten_seconds()
    {
        // The replacement does nothing, so whoever waits for the picture never hears of it.
        Replace("Room.LoadSingleSceneCardIcon", _ => { });
        var record = Record();
        record.AddCardId(101, 101);
        var room = Load(record);

        Run(10);
        // After ten seconds the load is still held at about half; this progress is in percent,
        // unlike the fractions in _progress.
        Assert.Equal(50, SceneManager.Instance.GetLoadProgress(), 1.0);

        Until(() => room.IsLoadCompleted, "the stage", seconds: 9);
    }

    [Theory]
    [InlineData("", "stageName is Empty")]
    [InlineData("Nowhere", "The bundle of scene Nowhere cannot be opened")]
    [InlineData("../../start", "cannot be opened")]
    public void Without_its_stage_the_player_is_told_and_goes_back(string stage, string error)
    {
        // Set before the load begins, which asks the room for the name of its stage.
        Own.Run($"ScriptOverrides.Set('Room.get_StageName', function() return '{stage}' end)");
        Load(Record());

        ExpectFailure(error);
    }

    [Fact]
    public void A_room_whose_record_was_refused_is_not_shown()
    {
        Load(Record(teams: [0, 0]));

        ExpectFailure("its room has no players");
    }

    [Fact]
    public void Without_its_panels_a_replay_is_stopped_and_the_player_goes_back()
    {
        var room = Load(Record());
        TestReplay.Pretend(true);
        Until(() => _progress.Contains(0.15f), "the load");
        var folder = NewPool.UI!.AssetPath;
        // Spoilt only when the load is under way, so that it is the building of the panels that
        // fails.
        NewPool.UI.AssetPath = "Nowhere/";

        Until(() => !Headless.Errors.IsEmpty, "the failure");
        // Put back as soon as the error is there, because the dialog and the city come next.
        NewPool.UI.AssetPath = folder;

        ExpectFailure("its panels cannot be built");
        Assert.Single(SentAs(MsgClientToLobby.IdRequestClinetData));
        Assert.False(room.IsLoadCompleted);
    }

    [Theory]
    [InlineData(0.42f)]
    [InlineData(0.62f)]
    [InlineData(0.9f)]
    [InlineData(1)]
    public void A_load_never_goes_on_with_the_next_battles_room(float progress)
    {
        Load(Record());
        // Compares with "at least", since a load may step over the exact number.
        Until(() => _progress is [.., var last] && last >= progress, "the load");

        Room.DestoryRoom();
        // A new room that is loading takes the place of the old one at once. The load has to
        // notice that it is not its own and fail, without telling the server anything.
        Create(Record(), RoomStatus.Loading);

        ExpectFailure("its room was destroyed meanwhile");
        Assert.Empty(SentAs(10002));
    }

    [Theory]
    [InlineData(119, true)]
    [InlineData(123, false)]
    public void A_load_waits_two_minutes_for_its_room(float seconds, bool isInTime)
    {
        // Started without Load, which would create the room first. The two cases lie on either
        // side of the 120 s limit.
        SceneManager.Instance.LoadScene(SceneType.Battle);
        Run(seconds);
        if (!isInTime)
        {
            ExpectFailure("no room after 120 s");
            return;
        }

        var room = Create(Record(), RoomStatus.Loading);
        Until(() => room.IsLoadCompleted, "the stage");
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.42f)]
    [InlineData(0.62f)]
    [InlineData(0.7f)]
    [InlineData(0.85f)]
    [InlineData(0.96f)]
    [InlineData(1)]
    public void A_load_that_is_called_off_leaves_the_city_and_the_next_battle_whole(float progress)
    {
        Load(Record());
        // For 0 the load is called off at once, before any progress is reported. The other values
        // stop it at later and later stages.
        Until(() => progress == 0 || _progress is [.., var last] && last >= progress, "the load");

        Leave();
        Assert.Equal("City_Scene", Scenes.ActiveName);

        var room = Load(Record());
        Until(() => room.IsLoadCompleted, "the stage");
        Assert.Single(SentAs(10002));
    }

    [Fact]
    public void The_timers_of_a_load_that_is_called_off_stop()
    {
        // The timer returns true to be called again, and counts its calls in G.looks as a sign of
        // life.
        Replace("Game.UI.BattleSceneUIPrefabLoad", "StartLoad", _ =>
            LuaTimer.Add(1, 1, Lua("return function() G.looks = (G.looks or 0) + 1; return true end").Read<Lua.LuaFunction>()));
        Load(Record());
        Until(() => Lua("return G.looks ~= nil").ToBoolean(), "the panels");

        CallOff();
        // Cleared after the load is called off and before the wait for the city: a timer that
        // still ran would set it again meanwhile.
        Lua("G.looks = nil");
        WaitForCity();

        Assert.False(Lua("return G.looks ~= nil").ToBoolean());
    }

    private Room Load(RoomCreateData record)
    {
        var room = Create(record);
        room.LoadScene();
        _scene = SceneManager.Instance.EnteringScene!;
        // Removing first keeps the handler single if this scene already has it; otherwise each
        // value would be noted twice. The list itself is not emptied between two loads of one
        // test.
        _scene.LoadProgressHandler -= _progress.Add;
        _scene.LoadProgressHandler += _progress.Add;
        return room;
    }

    private static void Leave()
    {
        CallOff();
        WaitForCity();
    }

    private static void CallOff()
    {
        // Asked before the room is destroyed, because that starts the way to the city and changes
        // the entering scene. Only a battle still being loaded gives the error below.
        var isLoading = SceneManager.Instance.EnteringScene is BattleScene;
        Room.Destroy();
        if (isLoading)
            ExpectError("GotoScene Is Loading change!");
    }

    private static void WaitForCity() => Until(() => HeadlessGame.IsIn(SceneType.City), "the city");

    private static void ExpectErrors(string among)
    {
        Assert.Contains(Headless.Errors, error => error.Contains(among));
        // Clears all errors, not just the one that was looked for, so those that came along with
        // it are accepted too.
        Headless.Errors.Clear();
    }

    private static void ExpectFailure(string error)
    {
        Until(() => Scenes.First<ResourceUpdateDialogBox>() is not null, "the dialog");
        ExpectErrors(error);

        // The player has no other way on than this button; pressing it must lead to the city and
        // leave no room behind.
        Scenes.First<ResourceUpdateDialogBox>()!.Node.GetBelow<Button>()!.Clicked.Raise(null!);
        WaitForCity();
        Assert.Null(Room.Current);
    }
}
