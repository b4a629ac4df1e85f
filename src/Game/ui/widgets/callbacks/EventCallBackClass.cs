namespace Meridel;

/// <summary>A method of a component, as templates name it.</summary>
public sealed class EventCallBackClass
{
    public Component? behaviour;

    /// <summary>Only what stands behind the last "/" counts.</summary>
    public string eventName = "";
}
