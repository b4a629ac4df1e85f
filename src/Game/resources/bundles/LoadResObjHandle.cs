namespace Meridel;

/// <summary>Ends the load of an asset; nothing when it failed. The receiver owns the parameter.</summary>
public delegate void LoadResObjHandle(EngineObject? prefabObj, HandleParam? paramObjs);

/// <summary>Ends the reading of a text file; nothing when it failed.</summary>
public delegate void TextResCallBackHandle(string? strWWWText, byte[]? byteWWW, object? paramObjs);

/// <summary>The bundle of a scene is open, so that the scene can be loaded by its name.</summary>
public delegate void SceneEventHandler(string sceneName, object? paramObjs);
