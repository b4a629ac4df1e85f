namespace Engine;

/// <summary>A moment in each frame or step. The routines that wait for it are resumed there, without polling.</summary>
internal sealed class Moment(RoutineWait wait) : IWaitable
{
    public RoutineWait Wait => wait;

    public bool IsDone => false;
}
