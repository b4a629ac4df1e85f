namespace Meridel;

/// <summary>How the computer plays a card. It plays only cards that have a row.</summary>
public sealed class SUseCardData
{
    public enum TargetType { All, Opposed, Allied }

    /// <summary>Where among the units in reach the card is dropped.</summary>
    public enum TargetDensityType { Few, Many }

    public int IDCard { get; private set; }
    public float FrontLineMin { get; private set; } // metres behind the front line, like the next
    public float FrontLineMax { get; private set; }
    public TargetType Target { get; private set; } // whose units count
    public TargetDensityType TargetDensity { get; private set; }
}
