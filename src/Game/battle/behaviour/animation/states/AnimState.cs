namespace Meridel;

/// <summary>One thing that a unit's body can be busy with. It ends itself with <see cref="Release"/>.</summary>
public abstract class AnimState(Agent agent)
{
    /// <summary>Seconds of a fade between standing, walking and freezing.</summary>
    private protected const float SoftFade = 0.2f;

    /// <summary>Seconds of a fade into something that happens to the unit.</summary>
    private protected const float QuickFade = 0.1f;

    public readonly Agent Agent = agent;

    private protected readonly BlackBoard Board = agent.BlackBoard;
    private protected readonly AnimManager Anim = agent.AnimManager;
    private protected readonly AnimSet Clips = agent.AnimSet;

    private bool _finished = true;

    private protected static bool IsRoomOver => Room.Current is null or { IsEnd: true };

    /// <summary>
    /// Whether the battle clock has reached a time. 0.99 of a clip is a whole number of steps, so without the two
    /// milliseconds the clock's rounding would decide whether a blow takes one step more.
    /// </summary>
    private protected static bool HasCome(float time) => TsTime.timeSinceLevelLoad >= time - 0.002f;

    public virtual bool CanHandleNewAction(AgentActionFactory.ActionType actionType) => false;

    /// <summary>True when the state takes the command over and stays current.</summary>
    public virtual bool HandleNewAction(AgentAction action) => false;

    public virtual void Initialize(AgentAction? action) { }

    public virtual void OnActivate(AgentAction? action)
    {
        SetFinished(false);
        Initialize(action);
    }

    public virtual void Update() { }

    public virtual void Release()
    {
        SetFinished(true);
        Anim.AnimationNamePlaying = null;
    }

    public virtual void OnDeactivate() => Anim.AnimationNamePlaying = null;

    public virtual void SetFinished(bool finished) => _finished = finished;

    public virtual bool IsFinished() => _finished;

    /// <summary>Plays the clip from its start, also when it is playing.</summary>
    private protected void Restart(string? clip, float fade) => Anim.CrossFade(clip, fade, enterQueue: true, bIsPlayNow: true);

    /// <summary>Tells the blackboard that the unit stands.</summary>
    private protected void Halt()
    {
        Board.MotionType = MotionType.None;
        Board.MoveDir = Vector3.Zero;
        Board.Speed = 0;
    }

    /// <summary>Turns the unit at once. It stays upright.</summary>
    private protected void Face(Vector3 point)
    {
        var way = point - Agent.Position;
        if (way.X != 0 || way.Z != 0)
            Agent.Rotation = Heading(way);
    }

    private protected static Quaternion Heading(Vector3 way) =>
        SameMath.Heading(SameMath.Atan2(way.X, way.Z));

    /// <summary>The clip of the skill in use; null without one.</summary>
    private protected static string? SkillClipOf(Agent unit) =>
        unit.AttackManager.Skill?.SubSkillData?.ActionName is { Length: > 0 } clip ? clip : null;
}
