namespace Engine;

/// <summary>Marks a thing that moves.</summary>
public sealed class Body : Component;
