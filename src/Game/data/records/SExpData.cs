namespace Meridel;

/// <summary>The experience that a level takes.</summary>
public sealed class SExpData
{
    public int Level { get; private set; }
    public long Exp { get; private set; }
}
