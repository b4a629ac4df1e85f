namespace Engine;

/// <summary>The listener; the last enabled one hears.</summary>
public sealed class Ear : Component;
