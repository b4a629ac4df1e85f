namespace Meridel;

/// <summary>Shifts the colours of a camera's picture, as its material says.</summary>
public sealed class ColorCorrectionCurves : ImageEffect;
