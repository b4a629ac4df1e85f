namespace Engine;

/// <summary>Cuts what lies below by the rectangle of its node.</summary>
public sealed class AreaMask : Component;
