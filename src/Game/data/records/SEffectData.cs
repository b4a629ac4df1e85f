namespace Meridel;

/// <summary>One change that a state or a unit's start makes to an attribute or status.</summary>
public sealed class SEffectData
{
    public int IDEffect { get; set; }
    public sbyte CalcType { get; set; } // how the value follows from the level
    public int MaxLevel { get; set; }
    public float param1 { get; set; }
    public ushort EffectNo { get; set; } // the attribute or status that changes
}
