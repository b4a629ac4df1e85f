namespace Engine;

/// <summary>States with clips, and the transitions between them.</summary>
public sealed class StateGraph : DataAsset;
