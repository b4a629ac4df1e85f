namespace Engine;

/// <summary>Marks a thing that moves: the volumes of its node make contacts.</summary>
public sealed class Body : Component
{
    internal override void Entered() => TellVolumes();

    internal override void Left() => TellVolumes();

    private void TellVolumes()
    {
        foreach (var component in Node.Components)
            (component as Volume)?.LookForBody();
    }
}
