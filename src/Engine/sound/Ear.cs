namespace Engine;

/// <summary>The listener; the last enabled one hears.</summary>
public sealed class Ear : Component
{
    private static readonly RunningList<Ear> Listening = [];

    internal static Ear? Current => Listening.Count > 0 ? Listening[^1] : null;

    internal override IRunningList ListedIn => Listening;
}
