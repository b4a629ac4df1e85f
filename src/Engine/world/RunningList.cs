namespace Engine;

/// <summary>What a component asks of the list of its kind; see <see cref="Component.ListedIn"/>.</summary>
internal interface IRunningList
{
    void Enter(Component component);

    void Leave(Component component);
}

/// <summary>The running components of one kind, in the order in which they began to run.</summary>
internal sealed class RunningList<T> : List<T>, IRunningList where T : Component
{
    public void Enter(Component component) => Add((T)component);

    public void Leave(Component component) => Remove((T)component);
}
