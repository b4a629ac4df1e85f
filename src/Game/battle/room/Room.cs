namespace Meridel;

/// <summary>
/// A battle. There is one at most, and its object serves every battle of a run. The scripts create it and lead it
/// through its statuses on the server's word; the fixed step drives it in between.
/// </summary>
public sealed partial class Room : NewObject
{
    private const int GuideStageId = 1;

    private static LuaScript? mScript;

    private readonly List<RoomTeam?> mTeams = []; // by team id
    private readonly List<RoomPlayer> mPlayers = []; // by player id
    private readonly CombatStatistics mStatistics = new();
    private RoomCreateData? mCreateData;
    private RelationManager? mRelationManager;
    private StageConfig? mStageConfig;
    private SStageData? mStageData;
    private string mStageName = "";
    private int mStageType = StageType.Invalid;

    /// <summary>A computer player takes part.</summary>
    public bool mIsContainAI;

    public Room() { }

    public Room(RoomCreateData createData) => SetRoomData(createData);

    public static Room? Current { get; private set; }

    /// <summary>The map is shown mirrored along z.</summary>
    public static bool IsOpenImageMode => Current is { IsImageMode: true };

    public static bool IsHomeGame => Current is { LocalTeamId: 0 };

    /// <summary>Team 0 stands there; in mirror mode the player at this screen always does.</summary>
    internal static bool IsLocalSideAtGreaterZ => IsHomeGame || IsOpenImageMode;

    public long RoomId => mCreateData?.RoomId ?? 0;
    public int StageId => mCreateData?.StageId ?? 0;
    /// <summary>Seconds.</summary>
    public int FightingTime => mCreateData?.FightingTime ?? 0;
    public bool IsImageMode => mCreateData is { IsImageMode: true };
    public Dictionary<int, KeyValuePair<int, int>>? PreloadCards => mCreateData?.PreloadCards;

    /// <summary>This battle's own copy of the layout.</summary>
    public StageConfig? StageConfig => mStageConfig;
    public SStageData? StageData => mStageData;
    public string StageName => mStageName;
    public int stageType => mStageType;

    /// <summary>The tutorial's battle.</summary>
    public bool IsGuideScene => StageId == GuideStageId;

    public CombatStatistics Statistics => mStatistics;
    public RelationManager RelationManager => mRelationManager ??= new RelationManager(null);

    /// <summary>The battle is recorded for a replay.</summary>
    public bool IsNeedREC { get; set; }

    /// <summary>Kept for the scripts.</summary>
    public bool StockadeIsDeath { get; set; }

    public StagePlayerConfig? GetStagePlayerConfig(int playerId) => mStageConfig?.GetPlayerConfig(playerId);

    public bool Is2v2StageType() => mStageType == StageType.Sports2V2;

    public bool IsPVP() => mStageType is StageType.Sports or StageType.PastimePVP or StageType.Sports2V2
        or StageType.Encounter or StageType.Championship or StageType.Duel;

    public int TeamCount => mTeams.Count;
    /// <summary>-1 without a local player.</summary>
    public int LocalTeamId => LocalPlayer?.Team.TeamId ?? -1;
    public RoomTeam? LocalTeam => LocalPlayer?.Team;

    public bool IsValidTeam(int teamId) => teamId >= 0 && teamId < mTeams.Count;
    public RoomTeam? GetTeam(int teamId) => IsValidTeam(teamId) ? mTeams[teamId] : null;
    public bool IsLocalTeam(int teamId) => teamId == LocalTeamId;
    public bool IsLocalTeam(RoomTeam? team) => team is not null && IsLocalTeam(team.TeamId);

    public int PlayerCount => mPlayers.Count;
    public int LocalPlayerId => mCreateData?.LocalPlayerId ?? -1;
    public RoomPlayer? LocalPlayer => GetPlayer(LocalPlayerId);

    /// <summary>The first player of another team.</summary>
    public RoomPlayer? EnemyPlayer
    {
        get
        {
            foreach (var player in mPlayers)
            {
                if (!IsLocalTeam(player.Team))
                    return player;
            }

            return null;
        }
    }

    internal List<RoomPlayer> Players => mPlayers;

    public int GetPlayerCount() => mPlayers.Count;
    public bool IsValidPlayer(int playerId) => playerId >= 0 && playerId < mPlayers.Count;
    public RoomPlayer? GetPlayer(int playerId) => (uint)playerId < (uint)mPlayers.Count ? mPlayers[playerId] : null;
    public bool IsLocalPlayer(int playerId) => playerId == LocalPlayerId;
    public bool IsLocalPlayer(RoomPlayer? player) => player is not null && IsLocalPlayer(player.PlayerId);

    public RoomUnit? GetUnit(int playerId, int unitId) => GetPlayer(playerId)?.GetUnit(unitId);

    public bool IsSameTeam(int playerId, int otherPlayerId) =>
        GetPlayer(playerId) is { } player && player.Team == GetPlayer(otherPlayerId)?.Team;

    /// <summary>His first team mate.</summary>
    public RoomPlayer? GetSameTeamPlayer(int playerId)
    {
        foreach (var other in mPlayers)
        {
            if (other.PlayerId != playerId && IsSameTeam(playerId, other.PlayerId))
                return other;
        }

        return null;
    }
}
