namespace Engine;

/// <summary>Base of the game's data records.</summary>
public abstract class DataAsset : EngineObject;
