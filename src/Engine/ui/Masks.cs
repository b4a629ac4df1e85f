namespace Engine;

/// <summary>Cuts what lies below by this rectangle.</summary>
public sealed class AreaMask : Component;

/// <summary>Cuts by its node's picture.</summary>
public sealed class PictureMask : Component;
