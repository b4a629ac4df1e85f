namespace Engine;

/// <summary>Marks a thing that moves: the volumes of its node make contacts.</summary>
public sealed class Body : Component
{
    internal override void Entered() => Contacts.Add(this);
}
