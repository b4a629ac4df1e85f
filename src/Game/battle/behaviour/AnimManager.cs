namespace Meridel;

/// <summary>Plays the clips of one unit.</summary>
public sealed partial class AnimManager
{
    /// <summary>Forgets which clips have their events.</summary>
    public static void ClearAnimClip() { }
}
