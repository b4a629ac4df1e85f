namespace Engine;

/// <summary>Rules for its node and all below.</summary>
public sealed class UiGroup : Component
{
    /// <summary>Opacity, multiplied with that of the groups above.</summary>
    public float Alpha = 1;

    /// <summary>Controls can be used.</summary>
    public bool Usable = true;
    public bool TakesPointer = true;
}
