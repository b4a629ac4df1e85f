using System.Diagnostics.CodeAnalysis;

namespace Meridel;

/// <summary>
/// One player of a battle: the one at this screen, one elsewhere, or the computer. He lives for one battle; once
/// destroyed he holds nothing, and whatever still arrives for him is dropped.
/// </summary>
public sealed partial class RoomPlayer
{
    private const int TestFlagSkin = 809;

    private static readonly Quaternion HalfTurn = new(0, 1, 0, 0); // about the vertical
    private static readonly Action<int> NoListener = _ => { };

    private readonly Room mRoom;
    private readonly RoomTeam mTeam;
    private readonly PlayerCreateData mCreateData;
    private readonly StagePlayerConfig? mStagePlayerConfig;
    private readonly PlayerStatistics mStatistics = new();
    private readonly RoomPlayerAI mAI;
    private readonly List<int> mSkins = [];
    private LuaScript? mScript;
    private Quaternion? rotation;
    private Agent? _flagAgent;

    public RoomPlayer(Room room, RoomTeam team, PlayerCreateData createData)
    {
        mRoom = room;
        mTeam = team;
        mCreateData = createData;
        mStagePlayerConfig = room.GetStagePlayerConfig(createData.PlayerId);
        mAI = new RoomPlayerAI(this);
        mDeckCardCount = createData.DeckCardCount;
        OnCreate();
    }

    public Room Room => mRoom;
    public RoomTeam Team => mTeam;
    public int PlayerId => mCreateData.PlayerId;
    public CampType Camp => (CampType)mCreateData.CampId;
    public int GlobalId => mCreateData.GlobalId;
    public string? CountryIsoCode => mCreateData.CountryIsoCode;
    public PlayerStatistics Statistics => mStatistics;

    /// <summary>His own instance of "Game.RoomPlayer".</summary>
    public LuaScript? Script => mScript;

    public bool IsLocalPlayer => mRoom.IsLocalPlayer(PlayerId);
    public bool IsComputer => mCreateData.IsComputer;
    public bool IsNetPlayer => !IsLocalPlayer && !IsComputer;

    /// <summary>Turns the offsets of a call group to the side of this screen's player. The same for all in a room.</summary>
    public Quaternion PlayerRotation => rotation ??= Room.IsLocalSideAtGreaterZ ? HalfTurn : Quaternion.Identity;

    /// <summary>Rows of "skin".</summary>
    public List<int> SkinList
    {
        get
        {
            var showsTestFlag = mTeam.IsLocalTeam ? DebugOption.testMyFlag : DebugOption.testEnemyFlag;
            if (showsTestFlag && !mSkins.Contains(TestFlagSkin))
                mSkins.Add(TestFlagSkin);

            return mSkins;
        }
    }

    internal bool IsDestroyed { get; private set; }

    [MemberNotNull(nameof(mLocationMap), nameof(mWorkingMap))]
    public void OnCreate()
    {
        _flagAgent = null;
        mEnergyIncreaseTime = 0;
        mScript = LuaScript.Create("Game.RoomPlayer");

        var stage = mRoom.StageConfig ?? new StageConfig();
        CreateMaps(stage.stageAreaConfig ?? new StageAreaConfig());
        mFrontLineMoveSpeed = stage.FrontLineMoveSpeed;
        mFrontLineSelfBaseSpace = stage.FrontLineSelfBaseSpace;
        mFrontLineEnemyBaseSpace = stage.FrontLineEnemyBaseSpace;
        mScript?.Action("OnCreate", this);
    }

    /// <summary>Every step of the fight.</summary>
    public void FrameMove()
    {
        VisableUnit();
        if (mEnergyFrameLimiter.FramePass())
            CheckIncreaseEnergy();

        mAI.FrameMove();
        DirectRemoveNpc();
    }

    /// <summary>Empty: scripts may put their own in its place.</summary>
    public void FixedUpdate() { }

    public void OnDestroy(DeathType eDeathType)
    {
        if (IsDestroyed)
            return;

        mScript?.Action("OnDestroy", this);
        IsDestroyed = true;
        DestroyAllUnits(eDeathType);
        DestroyFlag();
        LuaScript.Destroy(mScript);
        mScript = null;

        mSkins.Clear();
        mTargetCache.Clear();
        mHandCards.Clear();
        mCardGroup.Release();
        mLocationMap.Release();
        mWorkingMap.Release();
        mAI.Release();
        EnergyChangeEvent = DeckCardCountChangeEvent = RemoveHandCardEvent = NoListener;
    }

    public void AddSkin(int skinId) => mSkins.Add(skinId);

    public void ClearSkin() => mSkins.Clear();

    /// <summary>Of several skins of one type the first counts.</summary>
    internal SSkinData? FindSkin(SkinKind kind)
    {
        foreach (var id in SkinList)
        {
            if (TableTool.GetSkinData(id) is { } skin && skin.SkinType == (int)kind)
                return skin;
        }

        return null;
    }

    public Agent? GetFlagAgent() => _flagAgent;

    public void SetFlagAgent(Agent? agent)
    {
        agent?.Player = this;
        _flagAgent = agent;
    }

    public void OnFlagLoaded(Agent agent) => mScript?.Action("OnFlagLoaded", this, agent);

    private void DestroyFlag()
    {
        if (_flagAgent.Exists())
            RoomUnit.Discard(_flagAgent!.Node);

        _flagAgent = null;
    }
}

/// <summary>The column SkinType of "skin".</summary>
internal enum SkinKind { Base, Flag }
