namespace Engine;

/// <summary>The listener; the last enabled one hears.</summary>
public sealed class Ear : Component
{
    private static readonly List<Ear> Listening = [];

    internal static Ear? Current => Listening.Count > 0 ? Listening[^1] : null;

    internal override void Entered() => Listening.Add(this);

    internal override void Left() => Listening.Remove(this);
}
