using System.Collections;
using System.Runtime;

namespace Meridel;

/// <summary>
/// A battle's stage. Its load brings in what the room names, tells the server, and keeps the loading screen up until
/// the battle begins.
/// </summary>
public sealed class BattleScene : Scene
{
    public const string BATTLE_PRE_LOAD_SCRIPT_NAME = "Game.UI.BattleSceneUIPrefabLoad";
    public const string BATTLE_PRE_LOAD_FUNCTION_NAME = "StartLoad";

    private const float LongestWaitForRoom = 120; // seconds
    private const int MostGarbage = 16 << 20; // bytes; a fight of three minutes makes half of it

    /// <summary>The root of the battle's panels; none while it is not shown.</summary>
    public Node? UIBattleScene;

    private int _roomLife;

    public override IEnumerator Load()
    {
        SceneManager.Instance.EnteringScene = this;
        yield return ShowLoadingScreen();
        _loadScript ??= LuaScript.Acquire(ScriptFileName.LoadBattleScene);
        OnLoadStart();
        OnLoadProgress(0.1f);
        yield return null;

        InitRoom();
        yield return OnLoadProgressAndWaitReached(0.15f);
        yield return WaitForRoom();
        yield return LoadStage();
        yield return BuildFittings();
        yield return PreLoadPanels(BATTLE_PRE_LOAD_SCRIPT_NAME, BATTLE_PRE_LOAD_FUNCTION_NAME);
        yield return OnLoadProgressAndWaitReached(1);

        yield return ExpectRoom().WaitStartCombat();
        yield return ExpectRoom().CatchUpUnseen();
        ExpectRoom();
        OnLoadFinish();
        yield return TidyUp(); // with a full collection, so that the fight begins without garbage

        // And it goes on without another collection: each would cost a frame 6 ms. The next scene's tidying ends this.
        if (GCSettings.LatencyMode != GCLatencyMode.NoGCRegion) // a second game in this process may have begun
            GC.TryStartNoGCRegion(MostGarbage);
    }

    public override void UnLoad()
    {
        UIBattleScene = null;
        base.UnLoad();
    }

    internal override void OnLoadCalledOff()
    {
        UIBattleScene = null;
        base.OnLoadCalledOff();
    }

    private IEnumerator WaitForRoom()
    {
        var deadline = Clock.RealNow + LongestWaitForRoom;
        while (Room.Current is null)
        {
            if (Clock.RealNow > deadline)
            {
                Repo.LogReport("Cant Create Room while Loading");
                throw new TimeoutException($"Battle not loaded: no room after {LongestWaitForRoom} s");
            }

            OnLoadProgress(0.15f); // a load that says nothing is taken for stuck
            yield return null;
        }

        _roomLife = Room.Current.Life;
    }

    /// <summary>The room may be destroyed during any wait, and its object serves the next battle. Then this load fails.</summary>
    private Room ExpectRoom() => Room.Current is { } room && room.Life == _roomLife
        ? room
        : throw new InvalidOperationException("Battle not loaded: its room was destroyed meanwhile");

    private IEnumerator LoadStage()
    {
        if (ExpectRoom().StageName is not { Length: > 0 } name)
            throw new InvalidDataException("stageName is Empty");

        if (ExpectRoom().PlayerCount == 0)
            throw new InvalidDataException("Battle not loaded: its room has no players");

        ExpectRoom().LoadScenePreObj(loadAsync: true);
        ExpectRoom().LoadSceneCardData();
        using var stage = new SceneBundle(name);
        yield return ExpectRoom().IsComplageLoadScenePre(0.4f, 0.1f);
        yield return ExpectRoom().IsSceneCardDataLoadOk(0.5f, 0.1f);
        yield return ExpectRoom().PreloadArmies(0.6f, 0.1f);
        yield return stage.Open();
        OnLoadProgress(0.7f);

        ExpectRoom();
        yield return stage.Show(from: 0.7f, stride: 0.1f, done: 0.85f);
    }

    // What every stage gets: the panels, and what the effects need.
    private IEnumerator BuildFittings()
    {
        using var panels = new AwaitedObject(NewPool.UI!, "Battle/UIBattleScene");
        using var materials = new AwaitedObject(NewPool.Particle!, "Agent_Material_Modifier_Prefab");

        // Without them the player would have no hand and no way out.
        yield return panels;
        if (panels.Node is null)
            throw new InvalidDataException("Battle not loaded: its panels cannot be built");

        UIBattleScene = Utility.FindGO(panels.Node, "UIBattleScene");
        OnLoadProgress(0.9f);
        yield return null;

        yield return materials;
        if (materials.Node is null)
            throw new InvalidDataException("Battle not loaded: its material modifier cannot be built");

        materials.Node.Active = true;
        OnLoadProgress(0.94f);
        yield return null;

        CreateHeatDistortion();
        if (Scenes.Find("MaskLayer") is { } marks)
            Draw.Warm(marks); // shown when a card is first taken

        OnLoadProgress(0.96f);
        yield return null;
    }

    // Far from the stage, where no other camera looks.
    private static void CreateHeatDistortion()
    {
        var node = new Node(PzHeatDistortionCheap.USED_NAME)
        {
            Position = new Vector3(-2500, 0, 0),
            Tag = CGameObjectTag.TagHeatDistortionCheap,
            Layer = Layers.Number(PzHeatDistortionCheap.LAYER_NAME),
        };
        var distortion = node.Add<PzHeatDistortionCheap>();
        distortion.m_meshVertexPerWidth = 31;
        distortion.m_meshVertexPerHeight = 21;
        distortion.m_limitRenderTextureSize = false;
        distortion.m_useTemporaryRenderTexture = true;
        distortion.m_useAspectRatioCorrect = true;
        distortion.m_cameraDepthAdditive = 1;
        distortion.Initialize();
    }
}
