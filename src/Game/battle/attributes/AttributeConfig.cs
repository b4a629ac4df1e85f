namespace Meridel;

public static class AttributeConfig
{
    public const int MaxEffectValueLayer = 1;

    /// <summary>Seconds that an effect must last to be worth saving.</summary>
    public const float EffectMinSaveTime = 15;

    /// <summary>A greater change of a multiplier is probably a slip in a table.</summary>
    public const float MaxMulityChangeValue = 10;

    /// <summary>The layers of a state that allows more than the smaller of these two do not add up.</summary>
    public const int MaxBuffLayer = 256;
    public static int MaxBuffLayerConfig = 256;

    /// <summary>Room in a new list of buffs; no limit.</summary>
    public static int MaxBuffNum = 50;
}
