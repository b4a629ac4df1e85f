namespace Engine;

public sealed class UiGroup : Component
{
    public float Alpha = 1;
    public bool Usable = true, TakesPointer = true;
}
